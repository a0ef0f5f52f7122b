import { EmbeddedInfo } from '#foundation/contract/client';
import { DesktopShellFlags } from '#foundation/platform/shell';

const browserNotificationSupport = 'Notification' in globalThis;

/** Whether notifications can appear outside our windows. */
export const ExternalNotificationSupport = {
  browserNotificationSupport,
  externalNotificationSupport:
    !EmbeddedInfo.embedded && (DesktopShellFlags.desktopHost || browserNotificationSupport),
};
