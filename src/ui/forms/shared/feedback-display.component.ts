import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';

const looks = {
  default: { tone: 'neutral', icon: 'info' },
  info: { tone: 'accent', icon: 'info' },
  success: { tone: 'success', icon: 'success' },
  warning: { tone: 'warning', icon: 'warning' },
  error: { tone: 'danger', icon: 'error' },
} as const;

/** Says how something has ended, where it was begun. */
@Component({
  selector: 'feedback-display',
  imports: [TranslatePipe],
  host: { '[class]': `'banner tone-' + look().tone`, role: 'status' },
  template: `
    <i [class]="'icon icon-' + look().icon" aria-hidden="true"></i>
    <div class="grow">
      {{ message() ?? (messageKey() ? (messageKey()! | translate) : '') }}
      @if (additionalMessage(); as text) { <p class="muted">{{ text }}</p> }
    </div>
    @if (allowClose()) {
      <button
        class="btn btn-icon btn-quiet btn-s"
        type="button"
        [attr.aria-label]="'generic.close' | translate"
        (click)="onClose.emit()"
      >
        <i class="icon icon-close" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: 'p { white-space: pre-line; }',
})
export class FeedbackDisplayComponent {
  readonly colorMode = input<keyof typeof looks>('default');
  readonly message = input<string>();
  readonly messageKey = input<string>();
  /** With line breaks. */
  readonly additionalMessage = input<string>();
  readonly allowClose = input(false, { transform: booleanAttribute });
  readonly onClose = output();

  protected readonly look = computed(() => looks[this.colorMode()]);
}
