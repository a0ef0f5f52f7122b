import { Component, input, type OnDestroy, type OnInit, output } from '@angular/core';
import { TranslatePipe } from './translate';

export type Tone = 'accent' | 'neutral' | 'success' | 'warning' | 'danger';

export const toastIcons: Readonly<Record<Tone, string>> = {
  accent: 'info',
  neutral: 'info',
  success: 'success',
  warning: 'warning',
  danger: 'error',
};

/** A notification that floats; its time stands still while somebody reads it or works in it. */
@Component({
  selector: 'ui-toast',
  imports: [TranslatePipe],
  host: {
    '[class]': `'toast tone-' + tone()`,
    '[attr.role]': `tone() === 'danger' ? 'alert' : 'status'`,
    '(pointerenter)': 'pause()',
    '(pointerleave)': 'resume()',
    '(focusin)': 'pause()',
    '(focusout)': 'resume()',
  },
  template: `
    <ng-content select="[toast-picture]">
      <i [class]="'icon icon-' + (icon() ?? toastIcons[tone()])" aria-hidden="true"></i>
    </ng-content>
    <div>
      <strong>{{ heading() }}</strong>
      <ng-content select="[toast-note]" />
      <ng-content />
    </div>
    <button
      class="btn btn-icon btn-quiet btn-s"
      type="button"
      [attr.aria-label]="'generic.close' | translate"
      (click)="closed.emit()"
    >
      <i class="icon icon-close" aria-hidden="true"></i>
    </button>
    <ng-content select=".toast-body" />
  `,
})
export class ToastComponent implements OnInit, OnDestroy {
  readonly heading = input.required<string>();
  readonly tone = input<Tone>('accent');
  readonly icon = input<string>();
  /** Without it the notification stays until it is answered or closed. */
  readonly expiresAfterMs = input<number>();

  readonly closed = output();

  protected readonly toastIcons = toastIcons;
  private timer?: ReturnType<typeof setTimeout>;

  ngOnInit(): void {
    this.resume();
  }

  ngOnDestroy(): void {
    this.pause();
  }

  protected pause(): void {
    clearTimeout(this.timer);
  }

  /** Whoever was there gets the whole time again. */
  protected resume(): void {
    this.pause();
    const time = this.expiresAfterMs();
    if (time) this.timer = setTimeout(() => this.closed.emit(), time);
  }
}
