import { EmbeddedInfo } from '../../../foundation/contract/client';
import { DesktopShellFlags } from '../../../foundation/platform/shell';

const browserNotificationSupport = 'Notification' in globalThis;

/** What the platform offers for notifications outside our windows, and for choosing where sound goes. */
export const ExternalNotificationSupport = {
  browserNotificationSupport,
  externalNotificationSupport:
    !EmbeddedInfo.embedded && (DesktopShellFlags.desktopHost || browserNotificationSupport),
  AudioContext: globalThis.AudioContext as typeof AudioContext | undefined,
  webAudioApiSupport: 'setSinkId' in (globalThis.AudioContext?.prototype ?? {}),
};
