import type { DaoUpdateResponse } from '#api/contract/entities';
import type { Data } from '#api/contract/messages';
import { noKeyCode, type QuickDial, type QuickdialMode } from '#features/calls/contract/quick-dial';
import type { ServerError } from '#ui/forms/contract/form-state';

export type QuickDialField = Exclude<keyof QuickDial, 'displayName' | 'keycode'>;

/** What belongs to each kind of key. */
export const fieldsOf: Readonly<Record<QuickdialMode, readonly QuickDialField[]>> = {
  DialTargetNumber: ['targetNumber'],
  DialContact: ['contactId', 'contactNumberType'],
  DialRoute: ['routeId'],
  TeamBooking: ['teamBookingTeamId', 'teamBookingDeviceId'],
  Forward: ['forwardCallToTargetNumber'],
  SilentEmergencyCall: [
    'silentEmergencyCallSoundFileId',
    'silentEmergencyCallActiveRouteId',
    'silentEmergencyCallTargetNumber',
  ],
};

/** Business cards and contacts call the same number differently. */
const storedTypes: Readonly<Record<string, string>> = {
  'personAddress.phoneInternal': 'personAddress.internalNumber',
  'personAddress.private': 'personAddress.phonePrivate',
};

/** The key as it is stored: a target of another kind, typed before, is left out. */
export function entryFor(kind: QuickdialMode, typed: Partial<QuickDial>): Partial<QuickDial> {
  const read = (field: keyof QuickDial) => {
    const value = typed[field];
    return (typeof value === 'string' ? value.trim() : value) || undefined;
  };
  const target = Object.fromEntries(fieldsOf[kind].map((field) => [field, read(field)]));
  const type = target.contactNumberType;
  return {
    ...target,
    ...(typeof type === 'string' && { contactNumberType: storedTypes[type] ?? type }),
    displayName: String(read('displayName') ?? ''),
    keycode: String(read('keycode') || noKeyCode),
  };
}

export interface EntryErrors {
  readonly byField: ReadonlyMap<string, string>;
  /** About other keys, or about none. */
  readonly others: readonly string[];
}

/** What is wrong in words, and with which other key. */
interface Words {
  say(error: ServerError): string;
  sayOf(otherIndex: number, message: string): string;
}

/** The server names the key by its place in the list, as in `settings.quickDialKeys[2].targetNumber`. */
export function errorsOf(
  { globalErrors, fieldErrors }: Data<DaoUpdateResponse>,
  index: number,
  { say, sayOf }: Words,
): EntryErrors {
  const byField = new Map<string, string>();
  const others = (globalErrors?.errors ?? []).map((error) => say(error ?? {}));
  for (const entity of fieldErrors?.values() ?? []) {
    for (const [path, found] of entity?.fieldErrors ?? []) {
      const message = say(found?.errors?.[0] ?? {});
      const [, place, field] = /\[(\d+)\]\.?(\w*)/.exec(path) ?? [];
      if (place === undefined) others.push(message);
      else if (Number(place) !== index) others.push(sayOf(Number(place), message));
      else if (field) byField.set(field, message);
      else others.push(message);
    }
  }
  return { byField, others };
}
