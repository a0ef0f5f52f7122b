import { inject } from '@angular/core';
import {
  LocalAddressbookService,
  localAddressbookDescription,
} from '../../../host/contract/local-addressbook-service';
import { CachingLocalAddressbookService } from '../../addressbooks/contract/number-owners';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';

/** The address books of this computer, which a browser has no access to. */
export const addressbookTable: PlacementTable = [
  place({
    key: LocalAddressbookService,
    seats: sessionSeats.localAddressbook,
    description: localAddressbookDescription,
  }),
  place({
    key: CachingLocalAddressbookService,
    seats: sessionSeats.numberOwners,
    create: () => new CachingLocalAddressbookService(inject(LocalAddressbookService)),
  }),
];
