import type { PersonPresence, RoutePresence } from '../contract/presence';

const firstText = (texts: readonly (string | undefined)[]) => texts.find((text) => text?.trim());

/** The number that reaches somebody best. */
export function dialoutNumberOf({ internalNumber, vcard, phoneStatus }: PersonPresence): string | undefined {
  const redirection = phoneStatus?.redirected ? phoneStatus.redirectedToNumber : undefined;
  return firstText([internalNumber, vcard?.personAddress?.phone1, vcard?.personAddress?.phone2, redirection]);
}

/** A redirected line is reached where it leads. */
export function dialoutNumberOfRoute(route: RoutePresence): string | undefined {
  const { phoneStatus, internalNumber, numbers, routeBuddy, routeRow } = route;
  if (phoneStatus?.routeStatus === 'Redirected' || phoneStatus?.routeStatus === 'RedirectedExternal') {
    return phoneStatus.redirectedToNumber;
  }
  return firstText([
    internalNumber,
    routeBuddy?.preferredIdentity,
    numbers[0],
    routeBuddy?.numbers?.[0],
    routeRow?.formattedNumbers?.[0],
  ]);
}
