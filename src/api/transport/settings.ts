import type { ConnectionSettings, TransportMethod } from '../contract/connection';

/** What a connection starts from; whoever connects adds the address and what is known about the client. */
export const defaultConnectionSettings: ConnectionSettings = {
  allowAnonymous: true,
  dev: false,
  debug: false,
  verboseDebug: false,
  sendTimeoutMsecs: 30_000,
  maxQueueSize: 50,
  queueLowWaterMark: 25,
  apiVersion: '0.0.0',
  minServerApiVersion: '0.0.0',
  clientInfo: 'Package version',
  startupInitTimeoutMsecs: 15_000,
  initTimeoutMsecs: 15_000,
  initAfterSuccessTimeoutMsecs: 5000,
};

const transportMethods: readonly TransportMethod[] = ['websocket', 'websocketprotobuf'];

export const TransportMethodHelper = {
  isTypeof(value: unknown): value is TransportMethod {
    return transportMethods.includes(value as TransportMethod);
  },

  getTransportMethodFromStr(text: string | undefined): TransportMethod | undefined {
    return TransportMethodHelper.isTypeof(text) ? text : undefined;
  },

  /** Unknown names are left out; nothing instead of an empty list. */
  getFilteredTransportMethods(names: readonly unknown[] | undefined): TransportMethod[] | undefined {
    const known = names?.filter(TransportMethodHelper.isTypeof);
    return known?.length ? known : undefined;
  },

  getTransporMethodsFromStrs(names: unknown): TransportMethod[] | undefined {
    const list = typeof names === 'string' ? [names] : names;
    return Array.isArray(list) ? TransportMethodHelper.getFilteredTransportMethods(list) : undefined;
  },
};
