import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  effect,
  Injector,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChildren,
} from '@angular/core';
import type { Route } from '#api/messages/routes';
import { TranslatePipe } from '#ui/widgets/translate';
import { TypedNumberDirective } from '#ui/widgets/typed-number';
import { NumberOrNameComponent } from './number-or-name.component';
import {
  lastNumber,
  type RedirectTarget,
  type RedirectType,
  redirectOf,
  redirectTypes,
  usualRingMsecs,
} from './redirects';

/** Where the calls of a line go when nobody takes them there. */
@Component({
  selector: 'redirection-table',
  imports: [NumberOrNameComponent, TranslatePipe, TypedNumberDirective],
  template: `
    <table class="table">
      <thead>
        <tr>
          <th scope="col">{{ 'redirect.when' | translate }}</th>
          <th scope="col">{{ 'redirect.target' | translate }}</th>
        </tr>
      </thead>
      <tbody>
        @for (type of types; track type) {
          @let target = targetOf(type);
          @let name = 'redirect.' + type | translate;
          <tr>
            <th scope="row">
              {{ name }}
              @if (type === 'AfterTime' && target.to !== 'Nobody') {
                <label class="line after">
                  <input
                    #time
                    class="input num"
                    type="number"
                    min="0"
                    step="any"
                    [disabled]="disabled()"
                    [typed-number]="secondsOf(target)"
                    (input)="ringFor(time, target)"
                    (change)="time.value = '' + secondsOf(target)"
                  />
                  {{ 'unit.seconds' | translate: secondsOf(target) }}
                </label>
              }
            </th>
            <td>
              <div class="line">
                <span class="select">
                  <select
                    class="input"
                    #kind
                    [attr.aria-label]="name"
                    [disabled]="disabled() || (type !== 'Immediate' && allAtOnce())"
                    (pointerdown)="isTyping = false"
                    (keydown)="isTyping = true"
                    (change)="choose(type, kind.value)"
                  >
                    @if (differing().get(type); as count) {
                      <option selected disabled>{{ 'generic.multiselect' | translate: count }}</option>
                    }
                    @for (option of options(); track option) {
                      <option [value]="option" [selected]="!differing().has(type) && option === kindOf(type)">
                        {{ 'redirect.to.' + option | translate }}
                      </option>
                    }
                  </select>
                  <i class="icon icon-chevron-down" aria-hidden="true"></i>
                </span>
                @if (kindOf(type) === 'Number' && !hidesNumbers()) {
                  <number-or-name
                    [attr.data-of]="type"
                    [disabled]="disabled()"
                    [label]="'redirect.number' | translate: name"
                    [number]="target.number ?? ''"
                    (numberChange)="write(type, target, $event)"
                  />
                }
              </div>
            </td>
          </tr>
        }
      </tbody>
    </table>
  `,
  styles: `
    :host { display: block; }
    .table { table-layout: fixed; }
    td .line { flex-wrap: wrap; }
    .select, number-or-name { flex: 1 1 7rem; min-width: 0; }
    td { padding-block: var(--space-1); }
    /* The page scrolls, not the table. */
    .table th { position: static; }
    th[scope=row] { font-weight: inherit; white-space: normal; }
    .after { --gap: var(--space-1); }
    .after .input { flex: none; width: 4.5rem; }
  `,
})
export class RedirectionTableComponent {
  readonly route = input.required<Route | undefined>();
  /** Whether a voice mail can take the calls; of several lines, each has its own. */
  readonly hasVoiceMail = input.required<boolean>();
  readonly disabled = input(false);
  /** Not everybody may know who takes the calls instead. */
  readonly hidesNumbers = input(false);
  /** In how many ways several lines pass their calls on, where that is not the same for all. */
  readonly differing = input<ReadonlyMap<RedirectType, number>>(new Map());
  readonly redirect = output<{ readonly type: RedirectType; readonly target: RedirectTarget }>();

  protected readonly types = redirectTypes;
  /** "A number" was chosen for them, which is still to be typed. */
  private readonly awaited = signal<ReadonlySet<RedirectType>>(new Set());
  private readonly numbers = viewChildren(NumberOrNameComponent);
  /** A name is typed where a number has to be. */
  readonly isUnfinished = computed(() => this.numbers().some(({ name }) => !!name()));
  /** Whoever chooses by key may not have come to the end of the word, and goes on with Tab. */
  protected isTyping = false;

  protected readonly options = computed((): readonly RedirectTarget['to'][] =>
    this.hasVoiceMail() ? ['Nobody', 'AnsweringMachine', 'Number'] : ['Nobody', 'Number'],
  );
  protected readonly allAtOnce = computed(
    () => this.differing().has('Immediate') || this.targetOf('Immediate').to !== 'Nobody',
  );

  private readonly table = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  constructor() {
    effect(() => {
      if (this.disabled()) this.forgetAwaited();
    });
  }

  /** Shows what holds. */
  forgetAwaited(): void {
    this.awaited.set(new Set());
    for (const number of untracked(this.numbers)) number.giveUp();
  }

  protected targetOf(type: RedirectType): RedirectTarget {
    const route = this.route();
    return route ? redirectOf(route, type, this.hasVoiceMail()) : { to: 'Nobody' };
  }

  protected kindOf(type: RedirectType): RedirectTarget['to'] {
    return this.awaited().has(type) ? 'Number' : this.targetOf(type).to;
  }

  protected secondsOf({ afterMsecs = usualRingMsecs }: RedirectTarget): number {
    return afterMsecs / 1000;
  }

  /** Without a time, the one before stays, and stands there again when the field is left. */
  protected ringFor(field: HTMLInputElement, target: RedirectTarget): void {
    const seconds = field.valueAsNumber;
    if (seconds > 0) this.change('AfterTime', { ...target, afterMsecs: Math.round(seconds * 1000) });
  }

  protected choose(type: RedirectType, kind: string): void {
    const route = this.route();
    const number = kind === 'Number' && route ? lastNumber(route, type) : undefined;
    if (kind === 'Number' && !number) this.awaitNumber(type);
    else this.change(type, { ...this.targetOf(type), to: kind as RedirectTarget['to'], number });
  }

  private awaitNumber(type: RedirectType): void {
    this.awaited.update((types) => new Set(types).add(type));
    const focus = () => this.table.querySelector<HTMLElement>(`[data-of=${type}] input`)?.focus();
    if (!this.isTyping) afterNextRender({ read: focus }, { injector: this.injector });
  }

  /** An emptied field stays for the next number. */
  protected write(type: RedirectType, target: RedirectTarget, number: string): void {
    this.change(type, { ...target, to: 'Number', number });
    if (!number.trim()) this.awaitNumber(type);
  }

  protected change(type: RedirectType, target: RedirectTarget): void {
    // What passes all calls on at once leaves none for the others.
    const isOver = (other: RedirectType) => other === type || type === 'Immediate';
    this.awaited.update((types) => new Set([...types].filter((other) => !isOver(other))));
    const isMissing = target.to === 'Number' && !target.number?.trim();
    this.redirect.emit({ type, target: isMissing ? { to: 'Nobody', number: '' } : target });
  }
}
