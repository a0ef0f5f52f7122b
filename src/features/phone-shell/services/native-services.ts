import { createIpcClient, type ServiceDescription } from '#foundation/contract/messaging';
import { MobileNativeHelper } from '#foundation/platform/shell';
import type { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { shellLine } from '../bridge/shell-line';

/** Services that a shell may run in place of the page's own. */
export type NativeServiceName =
  | 'rightsService'
  | 'notificationService'
  | 'voipSettingsInfoService'
  | 'callControlSettingsService'
  | 'userMediaService'
  | 'webrtcServiceAndroid'
  | 'webrtcServiceIos';

/** A service is of no use without those that it asks itself, which would then be of two minds. */
const needs: Readonly<Record<NativeServiceName, readonly NativeServiceName[]>> = {
  rightsService: [],
  notificationService: [],
  voipSettingsInfoService: ['notificationService'],
  callControlSettingsService: ['rightsService', 'voipSettingsInfoService', 'notificationService'],
  userMediaService: [],
  webrtcServiceAndroid: [],
  webrtcServiceIos: [],
};

const bridgeNames: Readonly<Record<NativeServiceName, string>> = {
  rightsService: 'RightsServiceBridge',
  notificationService: 'NotificationServiceBridge',
  voipSettingsInfoService: 'VoipSettingsInfoServiceBridge',
  callControlSettingsService: 'CallControlSettingsServiceBridge',
  userMediaService: 'UserMediaServiceBridge',
  webrtcServiceAndroid: 'WebRtcCallControllerServiceBridge',
  webrtcServiceIos: 'WebRtcCallControllerServiceBridge',
};

type Offered = Readonly<Partial<Record<NativeServiceName, boolean>>>;

/** Set by the shell on its page, before that starts. */
const offeredByShell = () => (globalThis.globalConfiguration?.nativeServices ?? {}) as Offered;

/** Whether the shell's own service is to be used; fails when the shell offers it without what it needs. */
export function usesNativeService(
  name: NativeServiceName,
  features: Pick<AccessCheckerService, 'isEnabled'>,
  offered: Offered = offeredByShell(),
  inPhone = MobileNativeHelper.mobileNative,
): boolean {
  if (!inPhone || !offered[name] || !features.isEnabled('nativeApi')) return false;
  const missing = needs[name].find((other) => !offered[other]);
  if (!missing) return true;
  const shown = missing === 'rightsService' ? 'rightsservice' : missing;
  throw new Error(`No native ${bridgeNames[name]} without native ${shown}`);
}

/** Calls need the shell's microphone too, and not every shell can carry them by itself. */
export const shellCarriesCalls = (features: Pick<AccessCheckerService, 'isEnabled'>): boolean =>
  usesNativeService('userMediaService', features) &&
  usesNativeService(MobileNativeHelper.nativeAndroid ? 'webrtcServiceAndroid' : 'webrtcServiceIos', features);

/** The shell's own service, if there is one: its members reach into the shell. */
export function nativeService<S extends object>(
  name: NativeServiceName,
  features: Pick<AccessCheckerService, 'isEnabled'>,
  description: ServiceDescription<S>,
): S | undefined {
  return usesNativeService(name, features) ? createIpcClient('Host', shellLine(), description) : undefined;
}
