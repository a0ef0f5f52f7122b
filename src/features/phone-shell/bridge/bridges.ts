import { createIpcClient, type ServiceDescription } from '#foundation/contract/messaging';
import { appBridgeDescription } from './app-bridge';
import { callBridgeDescription } from './call-bridge';
import { logBridgeDescription, pushBridgeDescription } from './push-bridge';
import { shellLine } from './shell-line';

/** An object whose members the phone's shell serves. */
export const createBridge = <S extends object>(description: ServiceDescription<S>): S =>
  createIpcClient('Host', shellLine(), description);

const once = <T>(create: () => T) => {
  let made: T | undefined;
  return () => {
    made ??= create();
    return made;
  };
};

export const appBridge = once(() => createBridge(appBridgeDescription));
export const callBridge = once(() => createBridge(callBridgeDescription));
export const pushBridge = once(() => createBridge(pushBridgeDescription));
export const logBridge = once(() => createBridge(logBridgeDescription));
