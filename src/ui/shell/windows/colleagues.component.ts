/*
 * Shows the employees sorted by last name, each with an avatar sign and the message of their phone
 * status. The contact query supplies the people, a second subscription supplies status updates for
 * exactly those people, and both are merged into plain rows for the template. The component only
 * turns that stream into a signal and sets its title and size.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, scan, switchMap } from 'rxjs';
import { ContactClientService } from '../../../api/clients/entities';
import { PresenceClientService } from '../../../api/clients/functions';
import { ApiClientService } from '../../../api/contract/api-client';
import { ContactRequest } from '../../../api/messages/contact-requests';
import { Person } from '../../../api/messages/contacts';
import { DaoQueryRequest, OrderField } from '../../../api/messages/data-access';
import {
  type PersonPhoneStatusUpdate,
  PhoneStatusSubscribeQueryContent,
} from '../../../api/messages/phone-status';
import { AvatarComponent, type PresenceSign } from '../../widgets/avatar';
import { AppRef } from '../contract/layout';

/** Everybody in the company, and what their phones are doing right now. */
@Component({
  selector: 'app-colleagues',
  imports: [AvatarComponent],
  // Scrolls by the keyboard as well.
  host: { tabindex: '0' },
  template: `
    <ul tabindex="0">
      @for (colleague of colleagues(); track colleague.id) {
        <li class="row">
          <ui-avatar [name]="colleague.name" [presence]="colleague.sign" />
          <div class="row-main">
            <span class="row-name" [title]="colleague.name">{{ colleague.name }}</span>
            <small>{{ colleague.message }}</small>
          </div>
        </li>
      }
    </ul>
  `,
  styles: `
    ul { margin: 0; padding: 0 var(--space-2); list-style: none; }
  `,
})
export class ColleaguesComponent {
  /**
   * Undefined until the first rows arrive, which the template shows as an empty list. toSignal
   * ends the subscription with the component.
   */
  protected readonly colleagues = toSignal(observeColleagues(inject(ApiClientService)));

  constructor() {
    const app = inject(AppRef);
    app.setTitle('generic.contacts', undefined, 'icon-persons');
    app.setLayoutingPreferences({ sizes: [{ width: 280, height: 200 }], stretchable: true });
  }
}

/**
 * Rows appear only after the first status message, since scan does not emit its empty start value.
 */
function observeColleagues(api: ApiClientService) {
  const contacts = new ContactClientService(api);
  const presence = new PresenceClientService(api);
  const request = DaoQueryRequest.of({
    request: ContactRequest.of({ mode: 'Person', employee: true }),
    fieldList: ['ApiList'],
    orderFields: [OrderField.of({ name: 'lastName' })],
  });
  return api.permanentSubscription(() =>
    contacts.observeQuery(request).pipe(
      map(({ full }) => (full ?? []).filter((contact) => contact instanceof Person)),
      switchMap((people) => {
        // A new list of people makes switchMap drop the old status subscription, and the known
        // statuses start again from empty.
        const subscribeIds = new Map(people.map(({ id }) => [id, 0]));
        // Updates bring only changes, so they are laid over what is known, and the later entry
        // wins. With 5 known, an update for 5 and 7 replaces 5 and adds 7. A person without any
        // update keeps a row, just without a status.
        return presence.observePersonPhoneStatus(PhoneStatusSubscribeQueryContent.of({ subscribeIds })).pipe(
          scan(
            (known, { phoneStatusUpdates }) =>
              new Map([
                ...known,
                ...(phoneStatusUpdates ?? []).map((update) => [update.id, update] as const),
              ]),
            new Map<number, PersonPhoneStatusUpdate>(),
          ),
          map((known) => people.map((person) => describe(person, known.get(person.id)))),
        );
      }),
    ),
  );
}

/**
 * Without a status, message and sign stay undefined, which differs from 'offline'.
 */
const describe = ({ id, firstName, lastName }: Person, phone: PersonPhoneStatusUpdate | undefined) => ({
  id,
  name: `${firstName} ${lastName}`,
  message: phone?.message,
  sign: phone && signOf(phone),
});

/**
 * The first match wins, so the order is the priority: somebody who is talking with dnd switched on
 * shows 'phone', and whoever is not online shows 'offline' whatever else is set.
 */
function signOf({ online, talking, ringing, dnd, redirected }: PersonPhoneStatusUpdate): PresenceSign {
  if (!online) return 'offline';
  if (talking) return 'phone';
  if (ringing) return 'ringing';
  if (dnd) return 'dnd';
  return redirected ? 'away' : 'online';
}
