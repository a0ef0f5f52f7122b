import type { Signal } from '@angular/core';
import type { DaoUpdateResponse } from '#api/contract/entities';
import type { Data } from '#api/contract/messages';
import type { QuickDialKeySetting } from '#api/messages/users';
import { EqualityHelper } from '#foundation/contract/equality';
import type { IDataEvent, Remover } from '#foundation/contract/events';

export type QuickDial = Data<QuickDialKeySetting>;

/** What a quick dial key does. */
export type QuickdialMode =
  'DialTargetNumber' | 'DialContact' | 'DialRoute' | 'TeamBooking' | 'Forward' | 'SilentEmergencyCall';

const { hasText } = EqualityHelper;

export function getDialTargetKind(entry: Partial<QuickDial> | undefined): QuickdialMode | undefined {
  if (!entry) return undefined;
  const isSet = (id: number | undefined) => (id ?? 0) > 0;
  if (hasText(entry.targetNumber)) return 'DialTargetNumber';
  if (isSet(entry.contactId)) return 'DialContact';
  if (isSet(entry.routeId)) return 'DialRoute';
  if (isSet(entry.teamBookingTeamId)) return 'TeamBooking';
  if (hasText(entry.forwardCallToTargetNumber)) return 'Forward';
  const calls = isSet(entry.silentEmergencyCallSoundFileId) || hasText(entry.silentEmergencyCallTargetNumber);
  return calls ? 'SilentEmergencyCall' : undefined;
}

/** What is to become of the keys, whatever they are by the time when it is stored. */
export type QuickDialChange = (keys: readonly QuickDial[]) => readonly QuickDial[];

/** Keys that can be changed: the user's own, or those of somebody else in a form. */
export interface QuickDialKeys {
  /** As the user has arranged them, also before that is stored. */
  readonly keys: Signal<readonly QuickDial[]>;
  readonly saving: Signal<boolean>;
  /** Tells the user what is wrong with which key. */
  save(change: QuickDialChange): Promise<boolean>;
  /** For whoever shows errors beside the fields; answers nothing when the server could not be asked. */
  update(change: QuickDialChange): Promise<DaoUpdateResponse | undefined>;
  /** Of a form: it is not saved while a key is being written, and ends that when its changes are given up. */
  readonly waitFor?: (giveUp: () => void) => Remover | undefined;
}

/** The user's shortcuts, by click or by key. */
export abstract class QuickdialService {
  abstract readonly quickdials: IDataEvent<readonly QuickDial[]>;
  /** Does what the key is for, and tells the user what went wrong. */
  abstract triggerQuickdial(entry: QuickDial): Promise<void>;
  /** Nothing when the key leads to no number. */
  abstract getNumberForQuickdial(entry: QuickDial): Promise<string | undefined>;
}

/** Stands for "no key". */
export const noKeyCode = 'NONE';

/** The keys that an entry may have. */
export const offeredKeyCodes = Array.from({ length: 9 }, (_, index) => `Alt+Shift+${index + 1}`);

/** The key to offer for a new entry. */
export function determineNextAvailableKeyCode(quickdials: readonly Pick<QuickDial, 'keycode'>[]): string {
  const used = new Set(quickdials.map(({ keycode }) => keycode?.toLowerCase()));
  return offeredKeyCodes.find((code) => !used.has(code.toLowerCase())) ?? noKeyCode;
}
