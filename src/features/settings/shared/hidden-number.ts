import type { Route } from '#api/messages/routes';

/** What a line gets that is to hide its number: any text does that, and this one also tells servers that ask for a flag. */
export const hiddenNumber = 'true';

/** Whether those who are called from this line see no number. */
export const hidesNumber = (route: Route | undefined): boolean => !!route?.privateIdentity;

/** A copy of the line that shows or hides its number. */
export const withHiddenNumber = (route: Route, hidden: boolean): Route =>
  Object.assign(route.deepCopy(), { privateIdentity: hidden ? route.privateIdentity || hiddenNumber : '' });
