import { computed, DestroyRef, effect, inject, type Signal, signal } from '@angular/core';
import { SoundFileClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { SoundFile } from '#api/messages/sound-files';
import type { QuickDial } from '#features/calls/contract/quick-dial';
import { PresenceService } from '#features/people/contract/presence';
import { isPersonCard, type Vcard, VcardService } from '#features/people/contract/vcards';
import { getLogger } from '#foundation/contract/logging';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { VoipSettingsInfoService } from '../contract/voip-settings';

export interface TargetOption {
  readonly value: number | string;
  readonly label: string;
}

const log = getLogger('QuickDialEditor');

const numberFields = [
  'phoneInternal',
  'phone1',
  'phone2',
  'phone3',
  'phonePrivate',
  'mobile1',
  'mobile2',
  'mobilePrivate',
] as const;

/** The numbers on a business card; a company with one address offers it once. */
function numbersOn(card: Vcard | undefined): readonly TargetOption[] {
  if (!card) return [];
  const { billingAddress, shippingAddress } = isPersonCard(card) ? {} : card;
  const hasOwnShipping = JSON.stringify(shippingAddress) !== JSON.stringify(billingAddress);
  const addresses = isPersonCard(card)
    ? { personAddress: card.personAddress }
    : { billingAddress, shippingAddress: hasOwnShipping ? shippingAddress : undefined };
  return Object.entries(addresses).flatMap(([address, numbers]) =>
    numberFields.flatMap((field) => {
      const number = numbers?.[field]?.trim();
      const type = field === 'phoneInternal' && isPersonCard(card) ? 'internalNumber' : field;
      return number ? [{ value: `${address}.${type}`, label: number }] : [];
    }),
  );
}

/** What a quick dial key can lead to; runs where `inject` works. */
export function quickDialTargets(typed: Signal<Partial<QuickDial>>) {
  const displays = inject(EntityDisplayService);
  const list = dataEventToSignal(inject(PresenceService).onPresenceContactList);
  const telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  const nameOf = (type: string, id: number) => displays.get(type, id)?.fullDisplay ?? String(id);
  /** Whatever is chosen already is offered, too. */
  const withChosen = (options: readonly TargetOption[], type: string, id: number | undefined) =>
    !id || options.some(({ value }) => value === id)
      ? options
      : [{ value: id, label: nameOf(type, id) }, ...options];
  const sounds = signal<readonly TargetOption[]>([]);
  const card = signal<Vcard | undefined>(undefined);

  const vcards = inject(VcardService);
  const contactId = computed(() => typed().contactId);
  /** Whose card has come, or can't be had. */
  const answeredFor = signal<number | undefined>(undefined);
  effect((onCleanup) => {
    const id = contactId();
    card.set(undefined);
    if (!id) return;
    const reading = vcards.observeVcard(0, id).subscribe({
      next: (found) => {
        card.set(found);
        answeredFor.set(id);
      },
      error: (error) => {
        log.reason('The numbers of a contact', error)();
        answeredFor.set(id);
      },
    });
    onCleanup(() => reading.unsubscribe());
  });

  let over = false;
  inject(DestroyRef).onDestroy(() => {
    over = true;
  });
  const files = new SoundFileClientService(inject(ApiClientService));
  const readSounds = async () => {
    try {
      const { full = [] } = await files.query(DaoQueryRequest.of({ maxResults: 500 }));
      const found = full.filter((file): file is SoundFile => file instanceof SoundFile);
      if (!over) sounds.set(found.map(({ id, name }) => ({ value: id, label: name || String(id) })));
    } catch (error) {
      log.reason('The sound files', error)();
    }
  };

  const lines = computed(() =>
    (telephony()?.routeSettings ?? []).map(({ routeId, route }) => ({
      value: routeId,
      label: route?.name || nameOf('Route', routeId),
    })),
  );
  return {
    readSounds,
    contactId: computed(() => {
      const people = (list()?.contacts ?? []).flatMap(({ personId, name }) =>
        personId ? [{ value: personId, label: name || nameOf('Person', personId) }] : [],
      );
      return withChosen(people, 'Contact', typed().contactId);
    }),
    contactNumberType: computed(() => numbersOn(card())),
    knowsContact: computed(() => !!card()),
    readsContact: computed(() => !!contactId() && answeredFor() !== contactId()),
    routeId: computed(() => {
      const buddies = (list()?.routes ?? []).map(({ routeId, displayName }) => ({
        value: routeId,
        label: displayName || nameOf('Route', routeId),
      }));
      const own = lines().filter(({ value }) => !buddies.some((line) => line.value === value));
      return withChosen([...buddies, ...own], 'Route', typed().routeId);
    }),
    teamBookingTeamId: computed(() => {
      const teams = telephony()?.teamInfos ?? [];
      const options = teams.map(({ teamId }) => ({ value: teamId, label: nameOf('Team', teamId) }));
      return withChosen(options, 'Team', typed().teamBookingTeamId);
    }),
    teamBookingDeviceId: computed(() => {
      const team = telephony()?.teamInfos?.find(({ teamId }) => teamId === typed().teamBookingTeamId);
      const devices = telephony()?.devices?.filter(({ id }) => team?.bookableDevices?.includes(id)) ?? [];
      const options = devices.map(({ id, name }) => ({ value: id, label: name || String(id) }));
      return withChosen(options, 'Device', typed().teamBookingDeviceId);
    }),
    silentEmergencyCallSoundFileId: computed(() =>
      withChosen(sounds(), 'SoundFile', typed().silentEmergencyCallSoundFileId),
    ),
    silentEmergencyCallActiveRouteId: computed(() =>
      withChosen(lines(), 'Route', typed().silentEmergencyCallActiveRouteId),
    ),
  };
}
