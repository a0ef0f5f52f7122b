/*
 * Builds the server connection for a window, adding the identity the factory was given, and in
 * development also puts a hook for disturbing that connection on the global object.
 */
import type { ApiConnectionFactory, ConnectionCallbacks, ConnectionSettings } from '../contract/connection';
import { ServerConnection } from './connection';
import { systemPlatform, type TransportPlatform } from './platform';

/** For a window that holds the connection to the server itself. */
export class ApiConnectionFactoryImpl implements ApiConnectionFactory {
  readonly queryIdPrefix = '';

  constructor(
    private readonly clientUuid: string | undefined,
    private readonly destroyOthers: boolean,
    private readonly platform: TransportPlatform = systemPlatform,
  ) {}

  connect(settings: ConnectionSettings, callbacks: ConnectionCallbacks): ServerConnection {
    const { clientUuid, destroyOthers, platform } = this;
    const connection = new ServerConnection(settings, callbacks, { clientUuid, destroyOthers }, platform);
    // For the browser's console: `OrvaneApi.debugAction('kill')`.
    if (settings.dev) {
      const { OrvaneApi = {} } = globalThis as { OrvaneApi?: object };
      const debugAction = (name: string) => connection.debugAction(name);
      // An OrvaneApi object that is there already keeps its other members. A second connect
      // replaces debugAction, so the console then reaches the newest connection.
      Object.assign(globalThis, { OrvaneApi: Object.assign(OrvaneApi, { debugAction }) });
    }
    return connection;
  }
}
