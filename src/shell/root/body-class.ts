import { computed, effect, inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { PlatformInfo } from '#foundation/contract/client';
import { EqualityHelper } from '#foundation/contract/equality';
import { WindowHelper } from '#foundation/contract/windows';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import { WindowManagementService } from '#host/contract/windows';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** Tells the style sheets what surrounds the page. */
function getBodyClassName(maximized = false, features: readonly string[] = []): string {
  const { desktopHost } = DesktopShellFlags;
  const { mobileNative } = MobileNativeHelper;
  const notification = WindowHelper.inWindow('Notification');
  const systems = {
    android: PlatformInfo.isAndroid(),
    win: PlatformInfo.isWindows(),
    mac: PlatformInfo.isMac(),
    linux: PlatformInfo.isLinux(),
  };
  const classes = {
    desktopHost,
    'native mobileNative': mobileNative,
    browser: !desktopHost && !mobileNative,
    [Object.entries(systems).find(([, is]) => is)?.[0] ?? '']: true,
    transparent: mobileNative || notification,
    roundedWindowCorners: desktopHost && !notification && WindowHelper.roundedWindowCorners && !maximized,
    maximized: desktopHost && !notification && maximized,
    // For the style sheets that servers bring along.
    redesign2025: features.includes('redesign2025'),
    remixIcon: features.includes('redesignIcons'),
  };
  return Object.entries(classes)
    .filter(([name, is]) => name && is)
    .map(([name]) => name)
    .join(' ');
}

export function followBodyClass(): void {
  const host = inject(WindowManagementService, { optional: true });
  const maximized = host && dataEventToSignal(host.currentWindowMaximizeState);
  const connection = dataEventToSignal(inject(ApiClientService).onConnectionStatus);
  const features = computed(() => connection()?.features, { equal: EqualityHelper.equals });
  effect(() => {
    document.body.className = getBodyClassName(!!maximized?.(), features());
  });
}
