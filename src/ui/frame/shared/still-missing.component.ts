import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { askAgainNow } from '#api/contract/api-client';
import { systemClock } from '#foundation/clock';
import { TranslatePipe } from '#ui/widgets/translate';

/** Until then, nobody has begun to wonder. */
const patienceMsecs = 3000;

/** In place of what the server has refused or not sent yet: says what is missing, and asks for it once more. */
@Component({
  selector: 'still-missing',
  imports: [TranslatePipe],
  host: { role: 'status' },
  template: `
    @if (isLate()) {
      <p class="banner tone-warning">
        {{ text() | translate }}
        <button type="button" class="btn btn-s push" (click)="tryAgain()">{{ 'generic.tryAgain' | translate }}</button>
      </p>
    }
  `,
  styles: ':host { display: block; } p { flex-wrap: wrap; margin-bottom: var(--space-3); }',
})
export class StillMissingComponent {
  /** The key of a text. */
  readonly text = input.required<string>();
  /** Somebody has waited already. */
  readonly atOnce = input(false);

  private readonly waited = signal(false);
  private readonly asked = signal(false);
  protected readonly isLate = computed(() => this.waited() || (this.atOnce() && !this.asked()));
  private stopWaiting?: () => void;

  constructor() {
    this.wait();
    inject(DestroyRef).onDestroy(() => this.stopWaiting?.());
  }

  protected tryAgain(): void {
    askAgainNow();
    this.asked.set(true);
    this.wait();
  }

  private wait(): void {
    this.stopWaiting?.();
    this.waited.set(false);
    this.stopWaiting = systemClock.after(patienceMsecs, () => this.waited.set(true));
  }
}
