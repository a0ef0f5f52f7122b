import { computed, inject, type Signal } from '@angular/core';
import { PresenceService } from '#features/people/contract/presence';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { AudioNotificationSettingsService } from '../contract/sound-settings';

export type ToneKind = 'Contact' | 'Route' | 'Internal';

/** A ringtone for some calls only. */
export interface Tone {
  readonly kind: ToneKind;
  /** Of the contact or the line. */
  readonly key: string;
  readonly file: string;
  readonly volume: number;
}

export interface ToneOwner {
  readonly key: string;
  readonly name: string;
}

/** Whom and what the user knows without a search. Runs where `inject` works. */
export function toneOwners(): Readonly<Record<ToneKind, Signal<readonly ToneOwner[]>>> {
  const contacts = dataEventToSignal(inject(PresenceService).onPresenceContactList);
  const telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  return {
    Contact: computed(() =>
      (contacts()?.contacts ?? []).flatMap(({ personId, name }) =>
        personId ? { key: String(personId), name: name ?? '' } : [],
      ),
    ),
    Route: computed(() =>
      (telephony()?.routeSettings ?? []).map(({ routeId, route }) => ({
        key: String(routeId),
        name: route?.name ?? '',
      })),
    ),
    Internal: computed(() => []),
  };
}

export async function storeTone(
  service: AudioNotificationSettingsService,
  { kind, key, file, volume }: Tone,
): Promise<void> {
  if (kind === 'Contact') await service.setContactRingtoneSettings(Number(key), file, volume);
  else if (kind === 'Route') await service.setRouteRingtoneSettings(key, file, volume);
  else {
    await service.setInternalCallFile(file);
    await service.setInternalCallVolumePercent(volume);
  }
}
