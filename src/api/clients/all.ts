import * as entities from './entities';
import * as functions from './functions';
import * as organisation from './organisation';

/** Every service that a window offers under its class; each needs nothing but the window's `ApiClientService`. */
export const clientServices = [
  ...Object.values(entities),
  ...Object.values(functions),
  ...Object.values(organisation),
];
