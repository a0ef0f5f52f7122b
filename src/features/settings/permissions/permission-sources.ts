import { inject } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { type MediaAccess, OsIntegrationService } from '#host/contract/os-integration';
import { OsNotificationService } from '#host/contract/os-notifications';
import { WindowManagementService } from '#host/contract/windows';
import type { PermissionSource, PermissionSources } from './permissions';

const log = getLogger('Permissions');
const accessOf: Record<PermissionState, MediaAccess> = {
  granted: 'Granted',
  denied: 'Denied',
  prompt: 'Unknown',
};

/** What the platform wants to be asked for; runs where `inject` works. */
export function permissionSources(): PermissionSources {
  const host = inject(OsIntegrationService, { optional: true });
  // Other systems let every program on the desktop use all devices.
  if (host && !PlatformInfo.isMac()) return {};
  const system = inject(OsNotificationService);
  const notifications = {
    access: system.onOperatingSystemPermission,
    rerequest: () => system.requestPermission(),
  };
  if (!host) {
    return {
      notifications,
      microphone: browserSource('microphone', { audio: true }),
      camera: browserSource('camera', { video: true }),
    };
  }
  const windows = inject(WindowManagementService);
  const openSettings = (page: string) => () =>
    windows.openExternal(`x-apple.systempreferences:com.apple.preference.${page}`);
  return {
    notifications: { ...notifications, openSettings: openSettings('notifications') },
    microphone: {
      access: host.mediaAccessAudio,
      rerequest: () => host.requestMediaAccessAudio(),
      openSettings: openSettings('security?Privacy_Microphone'),
    },
    camera: {
      access: host.mediaAccessVideo,
      rerequest: () => host.requestMediaAccessVideo(),
      openSettings: openSettings('security?Privacy_Camera'),
    },
    screen: { access: host.mediaAccessScreen, openSettings: openSettings('security?Privacy_ScreenCapture') },
  };
}

type BrowserPermission = 'microphone' | 'camera';
const asked = new Map<BrowserPermission, DataEventDispatcher<MediaAccess>>();

/** Asked once, as browsers keep each answer for ever; they tell when the user changes it at the address bar. */
function browserAccess(name: BrowserPermission): DataEventDispatcher<MediaAccess> {
  const known = asked.get(name);
  if (known) return known;
  const access = new DataEventDispatcher<MediaAccess>();
  asked.set(name, access);
  // Firefox doesn't know these names.
  navigator.permissions?.query({ name: name as PermissionName }).then(
    (status) => {
      const update = () => access.trigger(accessOf[status.state]);
      status.onchange = update;
      update();
    },
    (error) => log.d(`Unknown permission ${name}`, error)(),
  );
  return access;
}

function browserSource(name: BrowserPermission, constraints: MediaStreamConstraints): PermissionSource {
  return {
    access: browserAccess(name),
    async rerequest() {
      const stream = await navigator.mediaDevices.getUserMedia(constraints);
      for (const track of stream.getTracks()) track.stop();
    },
  };
}
