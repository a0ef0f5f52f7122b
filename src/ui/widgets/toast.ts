import { Component, ElementRef, effect, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from './translate';

export type Tone = 'accent' | 'neutral' | 'success' | 'warning' | 'danger';

export const toastIcons: Readonly<Record<Tone, string>> = {
  accent: 'info',
  neutral: 'info',
  success: 'success',
  warning: 'warning',
  danger: 'error',
};

const fadeMsecs = 1500;

/** A notification that floats; its time stands still while somebody reads it or works in it, and while nobody can see it. */
@Component({
  selector: 'ui-toast',
  imports: [TranslatePipe],
  host: {
    '[class]': `'toast tone-' + tone()`,
    '[class.expires-soon]': 'expiresSoon()',
    '[attr.role]': `tone() === 'danger' ? 'alert' : 'status'`,
    '(pointerenter)': 'attended.set(true)',
    '(pointerleave)': 'leave()',
    '(focusin)': 'attended.set(true)',
    '(focusout)': 'leave()',
    '(document:visibilitychange)': 'inSight.set(isInSight())',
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
  styles: `
    :host { transition: opacity var(--motion); }
    /* Others may keep it in its place when its time is over, so it can still be read. */
    :host(.expires-soon) { opacity: 0.4; transition-duration: ${fadeMsecs}ms; }
  `,
})
export class ToastComponent {
  readonly heading = input.required<string>();
  readonly tone = input<Tone>('accent');
  readonly icon = input<string>();
  /** Without it the notification stays until it is answered or closed. */
  readonly expiresAfterMs = input<number>();

  /** With another one, the time begins anew. */
  readonly subject = input<unknown>();

  readonly closed = output();
  /** Nobody has turned to it in its time. */
  readonly expired = output();

  protected readonly toastIcons = toastIcons;
  protected readonly attended = signal(false);
  protected readonly expiresSoon = signal(false);
  protected readonly isInSight = () => !document.hidden;
  /** Nobody reads what comes up behind another tab. */
  protected readonly inSight = signal(this.isInSight());

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    effect((onCleanup) => {
      this.subject();
      const time = this.attended() || !this.inSight() ? 0 : this.expiresAfterMs();
      if (!time) return;
      const timers = [
        setTimeout(() => this.expiresSoon.set(true), time - fadeMsecs),
        setTimeout(() => this.expired.emit(), time),
      ];
      onCleanup(() => {
        for (const timer of timers) clearTimeout(timer);
        this.expiresSoon.set(false);
      });
    });
  }

  /** A pointer may go while somebody types, and the other way round. */
  protected leave(): void {
    this.attended.set(this.element.matches(':hover, :focus-within'));
  }
}
