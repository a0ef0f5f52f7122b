import { booleanAttribute, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import type { ButtonInfo } from '../contract/button-info';

interface HeaderButton extends ButtonInfo {
  readonly name: string;
  readonly description: string;
}

/** A row of icons, below a line that names the one under the mouse or the keyboard. */
@Component({
  selector: 'accordion-header',
  imports: [KeyListDirective, KeyListItemDirective],
  template: `
    @if (hasHeader()) {
      <p class="cut" [class.medium]="fontMedium()" [class.center]="center()" [style.color]="fontColor()">
        {{ pointed()?.name ?? defaultText() }}
      </p>
    }
    <div class="line" ui-key-list="row" [class.center]="center()">
      @for (button of shown(); track button.name) {
        @let isNamed = button !== back() ? buttons().length === 1 : !buttons().length;
        <button
          ui-key-item
          type="button"
          class="btn"
          [class.btn-icon]="!isNamed"
          [class.btn-quiet]="button === back()"
          [class.btn-solid]="button.buttonStyle === 'Blue'"
          [class.tone-danger]="button.buttonStyle === 'Red'"
          [attr.aria-label]="button.name"
          [attr.aria-busy]="button.processing?.() ?? false"
          [title]="button.description"
          [disabled]="!button.onClick || button.disabled?.() || button.processing?.()"
          (click)="button.onClick?.($event)"
          (mouseenter)="pointed.set(button)"
          (mouseleave)="pointed.set(undefined)"
          (focus)="pointed.set(button)"
          (blur)="pointed.set(undefined)"
        >
          <i [class]="'icon ' + button.icon" aria-hidden="true"></i>
          @if (isNamed) { {{ button.name }} }
        </button>
      }
    </div>
  `,
  styles: `
    :host { display: grid; gap: var(--space-2); }
    p { color: var(--text-muted); }
    .medium { font-weight: var(--weight-strong); }
    .center { text-align: center; justify-content: center; }
  `,
})
export class AccordionHeader {
  readonly buttons = input.required<readonly ButtonInfo[]>();
  readonly backAction = input<() => void>();
  readonly backLabel = input('');
  /** Stands in the line while nobody points at a button. */
  readonly defaultHeader = input('');
  readonly fontColor = input<string>();
  readonly fontMedium = input(false, { transform: booleanAttribute });
  readonly center = input(true, { transform: booleanAttribute });

  private readonly texts = inject(TranslateService);

  protected readonly back = computed((): HeaderButton | undefined => {
    const onClick = this.backAction();
    const name = this.backLabel() || this.texts.getTranslation('generic.back');
    return onClick && { name, description: '', icon: 'icon-back', onClick };
  });
  protected readonly shown = computed((): readonly HeaderButton[] => {
    const back = this.back();
    const others = this.buttons().map((button) => this.describe(button));
    return back ? [back, ...others] : others;
  });
  protected readonly hasHeader = computed(() => this.buttons().length > 0 && this.shown().length > 1);
  protected readonly defaultText = computed(
    () => this.defaultHeader() || this.texts.getTranslation('accordion-button.default-header'),
  );
  /** New buttons begin without one. */
  protected readonly pointed = linkedSignal<readonly HeaderButton[], HeaderButton | undefined>({
    source: this.shown,
    computation: () => undefined,
  });

  private describe(button: ButtonInfo): HeaderButton {
    const { label = '', labelDescription = '', labelDescriptionKey, labelKey } = button;
    const name = labelKey ? this.texts.getTranslation(labelKey) : label;
    const more = labelDescriptionKey ? this.texts.getTranslation(labelDescriptionKey) : labelDescription;
    return { ...button, name, description: more && [name, more].filter(Boolean).join('\n\n') };
  }
}
