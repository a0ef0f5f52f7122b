import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { CallParticipant } from '#api/messages/active-calls';
import { CachingLocalAddressbookService } from '#features/addressbooks/contract/number-owners';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { RightsService } from '#ui/frame/contract/rights';
import { SpecialNumbers } from '../numbers/special-numbers';
import { injectPartyName } from './party-name';

const number = '+49 231 55010';
const nora = { entryType: 'Person', firstName: 'Nora', lastName: 'Vogt' };

it('somebody whom only this computer knows has the name from there, once it is found', () => {
  let found = () => {};
  let known = false;
  const owners = {
    findByNumberCached: (_: string, onLoaded: () => void) => {
      found = onLoaded;
      return known ? { entry: nora } : undefined;
    },
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: CachingLocalAddressbookService, useValue: owners },
      {
        provide: SpecialNumbers,
        useValue: { nameOf: (text: string) => text.replace('roomconference4711', 'Nordlicht') },
      },
      {
        provide: TranslateService,
        useValue: { getTranslation: (_: string, [name]: string[]) => `Gast ${name}` },
      },
      { provide: EntityDisplayService, useValue: { get: () => undefined } },
      { provide: RightsService, useValue: { onUser: new DataEventDispatcher() } },
    ],
  });
  const party = signal(CallParticipant.of({ externalNumber: number, displayName: number }));
  const name = TestBed.runInInjectionContext(() => injectPartyName(party));
  expect(name()).toBe(number);
  known = true;
  found();
  expect(name()).toBe('Nora Vogt');
  party.set(CallParticipant.of({ externalNumber: number, displayName: 'Vogt GmbH', displayCompanyId: 4 }));
  expect(name()).toBe('Vogt GmbH');
  party.set(CallParticipant.of({ internalNumber: 'roomconference4711' }));
  expect(name()).toBe('Nordlicht');
  party.set(CallParticipant.of({ displayName: 'Lena Hartmann', external: true }));
  expect(name()).toBe('Gast Lena Hartmann');
});
