import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { latestOf } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { PersonPresence, PresenceService } from '../contract/presence';
import { presenceSignOf } from './presence-sign';
import { describePresence } from './presence-text';

/** The sign that tells whether somebody can be reached, where no picture stands. */
@Component({
  selector: 'presence-status-indicator',
  imports: [TranslatePipe],
  host: { '[class]': "horizontalMode() ? 'line' : 'stack'" },
  template: `
    @if (sign(); as sign) {
      <span
        [class]="'presence presence-' + sign"
        role="img"
        [attr.aria-label]="'presence.' + sign | translate"
      ></span>
      @if (showExtendedInfo()) {
        <span class="caption cut">{{ words() || ('presence.' + sign | translate) }}</span>
      }
    }
  `,
})
export class PresenceStatusIndicatorComponent {
  /** Given, or else looked up by id or address. */
  readonly personPresence = input<PersonPresence>();
  readonly personId = input<number>();
  readonly jid = input<string>();
  readonly showPhoneStatus = input(true);
  readonly showChatStatus = input(true);
  /** Says in words what the sign stands for: beside it, or else below. */
  readonly showExtendedInfo = input(false);
  readonly horizontalMode = input(false);

  private readonly presence = inject(PresenceService, { optional: true });
  private readonly texts = inject(TranslateService);
  private readonly observed = latestOf(() =>
    this.personPresence() || !(this.jid() || this.personId())
      ? undefined
      : this.presence?.observePersonPresence(this.jid(), this.personId(), 0),
  );
  private readonly shown = computed(() => {
    const person = this.personPresence() ?? this.observed();
    return (
      person &&
      new PersonPresence(
        person.jid,
        person.personId,
        person.contact,
        this.showChatStatus() ? person.presence : undefined,
        0,
        this.showPhoneStatus() ? person.phoneStatus : undefined,
      )
    );
  });
  protected readonly sign = computed(() => presenceSignOf(this.shown()));
  protected readonly words = computed(() => {
    const person = this.shown();
    return person && describePresence(person, this.texts);
  });
}
