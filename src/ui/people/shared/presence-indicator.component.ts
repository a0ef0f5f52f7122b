import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '../../widgets/translate';
import { type PersonPresence, PresenceService } from '../contract/presence';
import { latestOf } from './latest-of';
import { presenceSignOf } from './presence-sign';

/** The sign that tells whether somebody can be reached, where no picture stands. */
@Component({
  selector: 'presence-status-indicator',
  imports: [TranslatePipe],
  host: { style: 'display: contents' },
  template: `
    @if (sign(); as sign) {
      <span
        [class]="'presence presence-' + sign"
        role="img"
        [attr.aria-label]="'presence.' + sign | translate"
      ></span>
    }
  `,
})
export class PresenceStatusIndicatorComponent {
  /** Given, or else looked up by id or address. */
  readonly personPresence = input<PersonPresence>();
  readonly personId = input<number>();
  readonly jid = input<string>();

  private readonly presence = inject(PresenceService, { optional: true });
  private readonly observed = latestOf(() =>
    this.personPresence() || !(this.jid() || this.personId())
      ? undefined
      : this.presence?.observePersonPresence(this.jid(), this.personId(), 0),
  );
  protected readonly sign = computed(() => presenceSignOf(this.personPresence() ?? this.observed()));
}
