import type { Route } from '#api/messages/routes';

/** What a line gets that is to hide its number: any text does that, and this one also tells servers that ask for a flag. */
export const hiddenNumber = 'true';

/** Whether those who are called from this line see no number. */
export const hidesNumber = (route: Route | undefined): boolean => !!route?.privateIdentity;

/** What changes in a line that is to show or hide its number. */
export const hideNumber = ({ privateIdentity }: Route, hidden: boolean): Partial<Route> => ({
  privateIdentity: hidden ? privateIdentity || hiddenNumber : '',
});
