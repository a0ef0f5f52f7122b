import type { QuickDial } from '#features/calls/contract/quick-dial';
import { type NumberContext, PhonenumberHelper } from '#foundation/contract/phone-numbers';
import type { ContactLine } from './card-lines';

export interface QuickDialSubject {
  readonly routeId?: number;
  readonly personId?: number;
  /** What the user has chosen to call; without it, a person is called as usual. */
  readonly chosen?: Pick<ContactLine, 'contactNumberType'>;
  readonly number?: string;
}

/** What a new quick dial key would call; nothing when one of the user's keys does so already. */
export function quickDialTargetOf(
  { routeId, personId, chosen, number }: QuickDialSubject,
  existing: readonly QuickDial[],
  context?: NumberContext,
): Partial<QuickDial> | undefined {
  const isTaken = (isSame: (key: QuickDial) => boolean) => existing.some(isSame);
  if (routeId) return isTaken((key) => key.routeId === routeId) ? undefined : { routeId };
  const contactNumberType = chosen?.contactNumberType;
  if (personId && (chosen ? contactNumberType : number)) {
    const isSame = (key: QuickDial) =>
      key.contactId === personId && (key.contactNumberType || undefined) === contactNumberType;
    return isTaken(isSame) ? undefined : { contactId: personId, contactNumberType };
  }
  if (!number || isTaken((key) => PhonenumberHelper.isNumberMatch(key.targetNumber, number, context)))
    return undefined;
  return { targetNumber: number };
}
