import { Component, computed, inject, input } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';
import { popupForDialCard } from '../contract/dial-card';
import type { PersonPresence } from '../contract/presence';
import { injectIsInCenter } from '../is-in-center';
import { dialoutNumberOf } from '../shared/dialout-number';
import { OpenPersonService } from '../shared/open-person';
import { PersonRowComponent } from '../shared/person-row.component';
import { RowCallButtonComponent } from './call-button.component';
import { PickupCallComponent } from './pickup-call.component';

/** Somebody in a presence list, and every way to reach them. */
@Component({
  selector: 'presence-app-person',
  imports: [
    PersonRowComponent,
    PickupCallComponent,
    PopupAnchorDirective,
    RowCallButtonComponent,
    TranslatePipe,
  ],
  template: `
    <person-row
      [person]="personPresence()"
      [selected]="isInCenter(personPresence().jid)"
      [detail]="detail()"
      [card]="card"
      [hoverPopup]="app.viewPortInfo().small ? undefined : card"
      (open)="opening.openPerson(personPresence(), app)"
    >
      <pickup-call-button brief [presence]="personPresence()" />
      @if (personPresence().numberOfUnreadMessages; as count) {
        <span class="count" [attr.aria-label]="'people.unread' | translate: count">{{ count }}</span>
      }
      <row-call-button [number]="number()" [name]="personPresence().displayName" />
    </person-row>
  `,
})
export class PresenceAppPersonComponent {
  readonly personPresence = input.required<PersonPresence>();
  /** In place of what the person is doing. */
  readonly detail = input<string>();

  protected readonly app = inject(AppRef);
  protected readonly opening = inject(OpenPersonService);
  protected readonly isInCenter = injectIsInCenter();
  protected readonly number = computed(() => dialoutNumberOf(this.personPresence()));
  protected readonly card = {
    ...popupForDialCard(() => {
      const { jid, personId } = this.personPresence();
      return { jid, personId };
    }),
    disableClick: true,
  };
}
