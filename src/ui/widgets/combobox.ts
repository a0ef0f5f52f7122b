import { CdkConnectedOverlay, CdkOverlayOrigin } from '@angular/cdk/overlay';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  input,
  linkedSignal,
  model,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { PendingInput } from './pending-input';

export interface Choice<T> {
  readonly value: T;
  readonly label: string;
  readonly detail?: string;
}

let count = 0;

/** A choice among too many for a native select: people type to find it. */
@Component({
  selector: 'ui-combobox',
  imports: [CdkConnectedOverlay, CdkOverlayOrigin],
  host: { class: 'select' },
  template: `
    <input
      #field
      class="input"
      role="combobox"
      autocomplete="off"
      aria-autocomplete="list"
      cdkOverlayOrigin
      #origin="cdkOverlayOrigin"
      [attr.id]="fieldId()"
      [placeholder]="placeholder()"
      [attr.aria-label]="label()"
      [value]="text()"
      [attr.aria-busy]="!!enter() || null"
      [attr.aria-expanded]="open()"
      [attr.aria-controls]="listId"
      [attr.aria-activedescendant]="open() && found().length ? listId + '-' + active() : null"
      (input)="type(field.value)"
      (click)="show()"
      (blur)="enter() || leave()"
      (keydown)="press($event)"
    />
    @if (enter()) { <i class="icon spinner" aria-hidden="true"></i> }
    @else { <i class="icon icon-chevron-down" aria-hidden="true"></i> }
    <ng-template
      cdkConnectedOverlay
      [cdkConnectedOverlayOrigin]="origin"
      [cdkConnectedOverlayOpen]="open() && found().length > 0"
      [cdkConnectedOverlayMatchWidth]="true"
    >
      <div class="popup menu choices" role="listbox" [id]="listId">
        @for (choice of found(); track choice.value; let i = $index) {
          <div
            class="menu-item"
            role="option"
            [id]="listId + '-' + i"
            [class.is-focused]="i === active()"
            [attr.aria-selected]="choice.value === value()"
            (pointerdown)="$event.preventDefault()"
            (click)="choose(choice)"
          >
            <span class="cut">{{ choice.label }}</span>
            @if (choice.detail) {
              <span class="end muted caption">{{ choice.detail }}</span>
            }
          </div>
        }
      </div>
    </ng-template>
  `,
  styles: '.choices { max-height: 18rem; }',
})
export class ComboboxComponent<T> {
  readonly choices = input.required<readonly Choice<T>[]>();
  readonly value = model<T>();
  /** For a `<label>` outside; without one, say it in `label`. */
  readonly fieldId = input<string>();
  readonly label = input<string>();
  readonly placeholder = input('');
  /** The text for which somebody else has found the `choices`; without it, they are searched here. */
  readonly searchedFor = input<string>();
  readonly typed = output<string>();

  protected readonly listId = `choices-${count++}`;
  protected readonly open = signal(false);
  protected readonly active = linkedSignal({ source: this.searchedFor, computation: () => 0 });
  /** What is being typed; nothing while the field shows the chosen value. */
  private readonly search = signal<string | undefined>(undefined);
  /** What there is to choose from answers an earlier text. */
  private readonly isBehind = computed(() => {
    const [search, found] = [this.search(), this.searchedFor()];
    return search !== undefined && found !== undefined && search !== found;
  });
  private readonly pending = inject(PendingInput);
  /** Enter was pressed while that was so, and counts as soon as it isn't. */
  protected readonly enter = signal<((isDone: boolean) => void) | undefined>(undefined);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  protected readonly text = computed(
    () => this.search() ?? this.choices().find(({ value }) => value === this.value())?.label ?? '',
  );
  protected readonly found = computed(() => {
    const search = this.search()?.trim().toLocaleLowerCase();
    if (!search || this.searchedFor() !== undefined) return this.choices();
    return this.choices().filter(({ label }) => label.toLocaleLowerCase().includes(search));
  });

  constructor() {
    effect(() => {
      if (this.enter() && !this.isBehind()) untracked(() => this.chooseFound());
    });
    inject(DestroyRef).onDestroy(() => this.forgetEnter());
    afterRenderEffect(() => {
      if (this.open())
        document.getElementById(`${this.listId}-${this.active()}`)?.scrollIntoView({ block: 'nearest' });
    });
  }

  /** At the chosen one, so that Enter changes nothing yet. */
  protected show(): void {
    if (this.open()) return;
    this.active.set(
      Math.max(
        0,
        this.found().findIndex(({ value }) => value === this.value()),
      ),
    );
    this.open.set(true);
  }

  protected type(text: string): void {
    this.forgetEnter();
    this.search.set(text);
    this.active.set(0);
    this.open.set(true);
    this.typed.emit(text);
  }

  protected choose(choice: Choice<T>): void {
    this.value.set(choice.value);
    this.forgetEnter(true);
    this.leave();
  }

  /** An unfinished search gives way to the value that still holds. */
  protected leave(): void {
    this.forgetEnter();
    this.open.set(false);
    this.search.set(undefined);
    this.field().nativeElement.value = this.text();
  }

  protected press(event: KeyboardEvent): void {
    const move = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    const choice = this.found()[this.active()];
    if (move) {
      if (this.open()) this.active.update((at) => Math.max(0, Math.min(this.found().length - 1, at + move)));
      else this.show();
    } else if (event.key === 'Enter' && this.open() && this.isBehind()) {
      if (!this.enter()) this.enter.set(this.pending.waitFor(() => this.leave()));
    } else if (event.key === 'Enter' && this.open() && choice) this.choose(choice);
    else if (event.key === 'Escape' && this.open()) this.leave();
    else return;
    event.preventDefault();
    event.stopPropagation();
  }

  private chooseFound(): void {
    const choice = this.found()[this.active()];
    const field = this.field().nativeElement;
    // What somebody has asked to save can't go without a word.
    if (!choice && this.pending.isAwaited()) field.focus();
    if (choice) this.choose(choice);
    else if (document.activeElement === field) this.forgetEnter();
    else this.leave();
  }

  private forgetEnter(isDone = false): void {
    const enter = untracked(this.enter);
    this.enter.set(undefined);
    enter?.(isDone);
  }
}
