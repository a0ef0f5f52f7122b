import { Injector, inject } from '@angular/core';
import { CachingLocalAddressbookService } from '#features/addressbooks/contract/number-owners';
import { createBridge } from '#features/phone-shell/bridge/bridges';
import { contactsBridgeDescription } from '#features/phone-shell/bridge/contacts-bridge';
import { contactsOfPhone } from '#features/phone-shell/contacts/contacts-of-phone';
import { systemClock } from '#foundation/clock';
import { TranslateService } from '#foundation/contract/texts';
import {
  LocalAddressbookService,
  localAddressbookDescription,
} from '#host/contract/local-addressbook-service';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';

/** The address books of this computer or phone, which a browser has no access to. */
export const addressbookTable: PlacementTable = [
  place({
    key: LocalAddressbookService,
    seats: sessionSeats.localAddressbook,
    description: localAddressbookDescription,
  }),
  place({
    key: LocalAddressbookService,
    seats: sessionSeats.contactsOfPhone,
    create: () => {
      const injector = inject(Injector);
      return contactsOfPhone(
        createBridge(contactsBridgeDescription),
        inject(TranslateService).getTranslation('localAddressbook.addressbook.deviceContacts'),
        systemClock,
        () => injector.get(CachingLocalAddressbookService).clearCache(),
      );
    },
  }),
  place({
    key: CachingLocalAddressbookService,
    seats: sessionSeats.numberOwners,
    create: () => new CachingLocalAddressbookService(inject(LocalAddressbookService)),
  }),
];
