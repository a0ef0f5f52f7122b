import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { LoginPage } from '../login-page';

/** The button that sends a form, and above it the failures that belong to no field. */
@Component({
  selector: 'login-submit',
  imports: [TranslatePipe],
  host: { class: 'stack' },
  template: `
    @for (error of page.errorsAt(undefined); track error.key) {
      <div class="banner tone-danger" role="alert">
        <i class="icon icon-error" aria-hidden="true"></i>
        <p>{{ error.key | translate: error.args }}</p>
      </div>
    }
    <button
      class="btn btn-l btn-solid"
      type="submit"
      [attr.aria-disabled]="off()"
      [attr.aria-busy]="slow()"
      (click)="press($event)"
    >
      @if (slow()) {
        <span class="spinner" aria-hidden="true"></span>
      }
      {{ label() | translate }}
    </button>
  `,
})
export class LoginSubmitComponent {
  readonly label = input.required<string>();
  /** Asked again when the button is pressed, as the last letter may not have been drawn yet. */
  readonly ready = input<() => boolean>(() => true);
  /** Can be pressed again while it still works. */
  readonly repeatable = input(false);

  protected readonly page = inject(LoginPage);
  protected readonly slow = this.page.processingDelayDetected;
  protected readonly off = computed(
    () => !this.ready()() || this.page.unreachable() || (this.page.processing() && !this.repeatable()),
  );

  protected press(event: Event): void {
    if (this.off()) event.preventDefault();
  }
}
