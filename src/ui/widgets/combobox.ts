import { CdkConnectedOverlay, CdkOverlayOrigin } from '@angular/cdk/overlay';
import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  input,
  linkedSignal,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { filterList } from '#foundation/search';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { TranslatePipe } from './translate';
import { onlyFitting, TypedName } from './typed-name';

export interface Choice<T> {
  readonly value: T;
  readonly label: string;
  readonly detail?: string;
}

let count = 0;

/** A choice among too many for a native select: people type to find it. */
@Component({
  selector: 'ui-combobox',
  imports: [CdkConnectedOverlay, CdkOverlayOrigin, TranslatePipe],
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
      [attr.aria-busy]="name.isAsking() || null"
      [attr.aria-invalid]="name.isUnclear() || null"
      [attr.aria-expanded]="open()"
      [attr.aria-controls]="listId"
      [attr.aria-activedescendant]="open() && found().length ? listId + '-' + active() : null"
      (input)="type(field.value)"
      (focus)="selectChosen()"
      (mouseup)="name.keepSelection($event)"
      (click)="show()"
      (blur)="leave()"
      (keydown)="press($event)"
    />
    @if (name.isAsking()) { <i class="icon spinner" aria-hidden="true"></i> }
    @else { <i class="icon icon-chevron-down" aria-hidden="true"></i> }
    <ng-template
      cdkConnectedOverlay
      [cdkConnectedOverlayOrigin]="origin"
      [cdkConnectedOverlayOpen]="open() && (found().length > 0 || findsNothing())"
      [cdkConnectedOverlayMatchWidth]="true"
    >
      @if (findsNothing()) {
        <p class="popup empty muted" role="status">{{ 'list.nothingFound' | translate: name.text() }}</p>
      } @else {
      <div class="popup menu choices" role="listbox" [id]="listId">
        @for (choice of found(); track choice.value; let i = $index) {
          <div
            class="menu-item"
            role="option"
            [id]="listId + '-' + i"
            [class.is-focused]="i === active()"
            [attr.aria-selected]="choice.value === value()"
            (pointerdown)="$event.preventDefault()"
            (click)="pick(choice)"
          >
            <span class="cut">{{ choice.label }}</span>
            @if (choice.detail) {
              <span class="end muted caption">{{ choice.detail }}</span>
            }
          </div>
        }
      </div>
      }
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
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  protected readonly name: TypedName = new TypedName({
    isAnswered: (name) => this.isAnswered(name),
    find: (byEnter) => {
      const choice = byEnter
        ? this.found()[this.active()]
        : onlyFitting(this.found(), this.name.searched(), ({ label }) => [label]);
      return choice && (() => this.choose(choice));
    },
    hurry: () => this.name.goOn(),
    askAgain: () => {
      // The answer may come late, to somebody who writes elsewhere by now.
      if (FocusHelper.isTextField(document.activeElement)) return;
      this.field().nativeElement.focus();
      this.open.set(true);
    },
  });

  protected readonly text = computed(
    () => this.name.text() ?? this.choices().find(({ value }) => value === this.value())?.label ?? '',
  );
  protected readonly found = computed(() =>
    this.searchedFor() === undefined
      ? filterList(this.choices(), this.name.searched(), [({ label }) => [label]]).filteredList
      : this.choices(),
  );
  protected readonly findsNothing = computed(() => {
    const name = this.name.searched();
    return !!name.trim() && this.isAnswered(name) && !this.found().length;
  });

  constructor() {
    afterRenderEffect(() => {
      if (this.open())
        document.getElementById(`${this.listId}-${this.active()}`)?.scrollIntoView({ block: 'nearest' });
    });
  }

  private isAnswered(name: string): boolean {
    return (this.searchedFor() ?? name) === name;
  }

  /** What is typed next takes the place of what was chosen. */
  protected selectChosen(): void {
    const field = this.field().nativeElement;
    if (this.name.text() === undefined && document.activeElement === field) field.select();
  }

  /** At the chosen one, so that Enter changes nothing yet. */
  protected show(): void {
    this.selectChosen();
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
    this.name.type(text);
    this.active.set(0);
    this.open.set(true);
    this.typed.emit(this.name.searched());
  }

  protected pick(choice: Choice<T>): void {
    this.name.giveUp();
    this.choose(choice);
  }

  private choose(choice: Choice<T>): void {
    this.value.set(choice.value);
    this.showChosen();
  }

  protected leave(): void {
    // Whoever looks into another window comes back.
    if (document.activeElement === this.field().nativeElement) return;
    this.name.goOn();
    this.open.set(false);
    this.showChosen();
  }

  /** Unless the next name is being typed already. */
  private showChosen(): void {
    this.typed.emit(this.name.searched());
    if (this.name.text() !== undefined) return;
    this.open.set(false);
    this.field().nativeElement.value = this.text();
    this.selectChosen();
  }

  protected press(event: KeyboardEvent): void {
    const move = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (move) {
      if (this.open()) this.active.update((at) => Math.max(0, Math.min(this.found().length - 1, at + move)));
      else this.show();
    } else if (event.key === 'Enter' && this.open()) this.enter();
    else if (event.key === 'Escape' && this.open()) {
      this.name.giveUp();
      this.showChosen();
    } else return;
    event.preventDefault();
    event.stopPropagation();
  }

  private enter(): void {
    const choice = this.found()[this.active()];
    if (this.name.text()?.trim()) this.name.goOn(true);
    else if (choice) this.pick(choice);
    // The next letters take the place of these.
    if (this.name.isAsking()) this.field().nativeElement.select();
  }
}
