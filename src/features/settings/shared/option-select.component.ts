import {
  booleanAttribute,
  Component,
  input,
  linkedSignal,
  type OnDestroy,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';

export interface StatusOption<T> {
  readonly value: T;
  readonly labelKey: string;
  readonly iconCssClass: string;
  /** Whether something can be written beside it. */
  readonly type: 'Text' | 'None';
  readonly editValue?: string;
  /** What to write, or what there is to know where nothing can be written. */
  readonly textEditPlaceholderLabelKey?: string;
  /** What the choice does not mean, for those who are about to make it. */
  readonly noteKey?: string;
}

/** A choice and the text beside it belong together, so that others never see one without the other. */
export interface OptionSelectChange<T> {
  readonly selection: T;
  readonly value: string;
}

/** One of a few statuses, each with the words that go with it. */
@Component({
  selector: 'option-select',
  imports: [TranslatePipe],
  host: { role: 'group' },
  template: `
    @for (option of options(); track option.value) {
      <button
        class="btn btn-quiet"
        type="button"
        [attr.aria-pressed]="option.value === value()"
        [disabled]="disabled()"
        (click)="select(option)"
      >
        <span [class]="option.iconCssClass" aria-hidden="true"></span>{{ option.labelKey | translate }}
      </button>
      @if (option.type === 'Text' && brief() && option.value !== value()) {
        <small>{{ option.noteKey ? (option.noteKey | translate) : '' }}</small>
      } @else if (option.type === 'Text') {
        <input
          #text
          class="input"
          maxlength="200"
          [attr.aria-label]="'option-text.message' | translate: (option.labelKey | translate)"
          [placeholder]="option.textEditPlaceholderLabelKey ?? '' | translate"
          [value]="textOf(option)"
          [disabled]="disabled()"
          (input)="write(option, text.value)"
          (change)="leave(option)"
          (keydown.enter)="select(option)"
        />
      } @else {
        <small>{{ option.textEditPlaceholderLabelKey ?? '' | translate }}</small>
      }
    }
  `,
  styles: `
    :host {
      display: grid; grid-template-columns: minmax(8.5rem, max-content) minmax(0, 1fr);
      gap: var(--space-2) var(--space-3); align-items: center;
    }
    .btn { justify-content: flex-start; }
  `,
})
export class OptionSelectComponent<T> implements OnDestroy {
  readonly options = input.required<readonly StatusOption<T>[]>();
  readonly value = input<T>();
  readonly disabled = input(false);
  /** What was told last could not be stored, and stays in its field. */
  readonly refused = input(false);
  /** Words are only written beside the chosen one. */
  readonly brief = input(false, { transform: booleanAttribute });
  /** The chosen status doesn't hold everywhere, and can be chosen again. */
  readonly isPartial = input(false);
  readonly valueChange = output<OptionSelectChange<T>>();
  /** Words for a status that isn't chosen yet. */
  readonly textChange = output<OptionSelectChange<T>>();

  /** What was written beside a status and holds as soon as the user chooses it, or until it is stored. */
  private readonly written = linkedSignal<readonly StatusOption<T>[], ReadonlyMap<T, string>>({
    source: this.options,
    computation: (options, previous) => {
      const stored = new Map(options.map(({ value, editValue }) => [value, editValue]));
      return new Map([...(previous?.value ?? [])].filter(([value, text]) => stored.get(value) !== text));
    },
  });
  private readonly sent = signal<OptionSelectChange<T> | undefined>(undefined);

  /** What closes around a field that still has the keyboard takes it away without a word. */
  ngOnDestroy(): void {
    const chosen = this.options().find(({ value }) => value === this.value());
    if (chosen && this.written().has(chosen.value)) this.select(chosen);
  }

  protected textOf({ value, editValue = '' }: StatusOption<T>): string {
    const refused = this.refused() ? this.sent() : undefined;
    return this.written().get(value) ?? (refused?.selection === value ? refused.value : editValue);
  }

  private isUnsaved(option: StatusOption<T>): boolean {
    return this.textOf(option).trim() !== (option.editValue ?? '').trim();
  }

  protected write({ value }: StatusOption<T>, text: string): void {
    this.written.update((others) => new Map(others).set(value, text));
  }

  protected leave(option: StatusOption<T>): void {
    if (option.value === this.value()) this.select(option);
    else if (this.isUnsaved(option)) {
      this.write(option, this.textOf(option).trim());
      this.textChange.emit(this.send(option));
    }
  }

  protected select(option: StatusOption<T>): void {
    if (option.value === this.value() && !this.isUnsaved(option) && !this.isPartial()) return;
    const change = this.send(option);
    this.written.update((others) => new Map([...others].filter(([one]) => one !== option.value)));
    this.valueChange.emit(change);
  }

  private send(option: StatusOption<T>): OptionSelectChange<T> {
    const change = { selection: option.value, value: this.textOf(option).trim() };
    this.sent.set(change);
    return change;
  }
}
