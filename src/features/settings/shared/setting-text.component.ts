import {
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SettingsStorageLocation } from '../contract/sections';
import type { SettingBinding } from './binding';
import { guardInput } from './guard-input';
import { SettingNameComponent } from './setting.component';

/** A setting that is typed. It is stored when the user has finished; what was refused stays in the field. */
@Component({
  selector: 'setting-text',
  imports: [SettingNameComponent, TooltipDirective, TranslatePipe],
  host: { class: 'setting' },
  template: `
    <setting-name [label]="label()" [hint]="hint()" [text]="text()" [storage]="storage()" [problem]="problem()" />
    <div class="line">
      <input
        #field
        class="input"
        [type]="secret() && !shown() ? 'password' : type()"
        [attr.maxlength]="maxLength()"
        [attr.aria-label]="text() ?? (label() | translate)"
        [attr.aria-invalid]="!!problem() || null"
        [attr.aria-busy]="binding().processing()"
        [placeholder]="placeholder() ? (placeholder() | translate) : ''"
        [value]="typed() ?? binding().value() ?? ''"
        [disabled]="disabled()"
        (input)="write(field.value)"
        (change)="!confirms() && store()"
        (keydown.enter)="store()"
      />
      @if (confirms() && isChanged()) {
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [text-tooltip]="'generic.save' | translate"
          [disabled]="binding().processing()"
          (click)="store()"
        >
          <i class="icon icon-check" aria-hidden="true"></i>
        </button>
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [text-tooltip]="'generic.undo' | translate"
          [disabled]="binding().processing()"
          (click)="revert()"
        >
          <i class="icon icon-undo" aria-hidden="true"></i>
        </button>
      }
      @if (secret()) {
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [attr.aria-pressed]="shown()"
          [text-tooltip]="'settings.showSecret' | translate"
          (click)="shown.set(!shown())"
        >
          <i class="icon icon-eye" aria-hidden="true"></i>
        </button>
      }
    </div>
  `,
  styles: '.line { width: min(20rem, 100%); }',
})
export class SettingTextComponent {
  /** Keys of texts. */
  readonly label = input('');
  readonly hint = input<string>();
  /** In place of the label, such as the name of a device. */
  readonly text = input<string>();
  readonly placeholder = input('');
  readonly storage = input<SettingsStorageLocation>();
  readonly binding = input.required<SettingBinding<string>>();
  readonly type = input<'text' | 'tel' | 'url'>('text');
  /** Only read by those who ask for it. */
  readonly secret = input(false);
  protected readonly shown = signal(false);
  /** What others depend on is stored when the user says so, not as soon as the field is left. */
  readonly confirms = input(false, { transform: booleanAttribute });
  readonly maxLength = input(200);
  readonly disabled = input(false);
  /** The key of a text about what is wrong; nothing is stored then. */
  readonly check = input<(text: string) => string | undefined>(() => undefined);

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  /** Until the server has it, whatever else arrives meanwhile. */
  protected readonly typed = signal<string | undefined>(undefined);
  protected readonly isChanged = computed(
    () => (this.typed()?.trim() ?? this.binding().value() ?? '') !== (this.binding().value() ?? ''),
  );
  private readonly mistake = signal<string | undefined>(undefined);
  /** What was wrong with the last text says nothing about the next. */
  private readonly isTyping = signal(false);
  protected readonly problem = computed(() => {
    if (this.isTyping()) return undefined;
    const key = this.mistake();
    return key ? { key } : this.binding().problem?.();
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => void (this.confirms() || this.store()));
    guardInput({
      isUnsaved: computed(() => this.confirms() && this.isChanged()),
      isSaving: computed(() => this.binding().processing()),
      save: () => this.store(),
      undo: () => this.revert(),
    });
  }

  /** Types the text for the user, where the cursor was. */
  insert(text: string): void {
    const field = this.field().nativeElement;
    field.setRangeText(text, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end');
    field.focus();
    this.typed.set(field.value);
    void this.store();
  }

  protected write(text: string): void {
    this.typed.set(text);
    this.isTyping.set(true);
  }

  protected revert(): void {
    this.isTyping.set(false);
    this.typed.set(undefined);
    this.mistake.set(undefined);
  }

  protected async store(): Promise<void> {
    const typed = untracked(this.typed);
    if (typed === undefined) return;
    this.isTyping.set(false);
    const text = (untracked(this.type) === 'tel' ? PhonenumberHelper.readNumber(typed) : typed).trim();
    const mistake = untracked(this.check)(text);
    this.mistake.set(mistake);
    if (mistake) return;
    const binding = untracked(this.binding);
    await binding.set(text);
    this.shown.set(false);
    // Enter also counts as a change, which asks for the same while it is on its way.
    const isOpen = untracked(() => binding.processing() || !!binding.problem?.());
    if (!isOpen && untracked(this.typed) === typed) this.typed.set(undefined);
  }
}
