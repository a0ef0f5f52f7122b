import { entityApp } from '#ui/forms/contract/entity-screen';

/** Calls that the server sets up later by itself, of everybody whom an administrator looks after. */
export const callbackRequestsApp = entityApp('AutomaticCallbackRequest', () =>
  import('../callbacks/requests-screen').then((file) => file.callbackRequestsScreen),
);
