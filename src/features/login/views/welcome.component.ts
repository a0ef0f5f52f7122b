import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { LogoComponent } from '#ui/widgets/logo';
import { TranslatePipe } from '#ui/widgets/translate';

const lookMsecs = 60_000;

/** Rings around somebody who can be reached: the side of the login page. */
@Component({
  selector: 'login-welcome',
  imports: [LogoComponent, TranslatePipe],
  template: `
    <logo class="title" />
    <svg class="rings" viewBox="0 0 600 600" aria-hidden="true">
      @for (ring of rings; track ring.radius) {
        <path
          fill="none"
          stroke="currentColor"
          stroke-linecap="round"
          [attr.d]="ring.path"
          [attr.stroke-width]="ring.width"
          [attr.opacity]="ring.opacity"
          [attr.transform]="'rotate(' + ring.turn + ' 300 300)'"
        />
      }
      <circle cx="300" cy="300" r="26" fill="var(--call-active)" />
    </svg>
    <div>
      <p class="display">{{ greeting() | translate }}</p>
      @if (!guest()) { <p class="muted intro">{{ 'login.welcome.intro' | translate }}</p> }
    </div>
  `,
  styleUrl: './welcome.component.css',
})
export class LoginWelcomeComponent {
  /** Has nothing to log in with. */
  readonly guest = input(false);

  protected readonly rings = [0, 1, 2, 3, 4].map((i) => {
    const radius = 70 + 48 * i;
    return {
      radius,
      path: `M300 ${300 - radius}a${radius} ${radius} 0 1 0 ${radius} ${radius}`,
      width: 20 - 2 * i,
      opacity: 0.5 - 0.09 * i,
      turn: 27 * i,
    };
  });
  private readonly hour = signal(new Date().getHours());
  protected readonly greeting = computed(() => greetingAt(this.hour()));

  constructor() {
    // The page may stand there all night.
    const timer = setInterval(() => this.hour.set(new Date().getHours()), lookMsecs);
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }
}

function greetingAt(hour: number): string {
  if (hour >= 5 && hour < 11) return 'login.welcome.morning';
  return hour >= 11 && hour < 18 ? 'login.welcome.day' : 'login.welcome.evening';
}
