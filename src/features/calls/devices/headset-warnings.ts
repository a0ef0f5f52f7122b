import type { HeadsetInfo, HeadsetWarning } from '#host/contract/headsets';
import type { NotificationService } from '#ui/frame/contract/notifications';

/** Shows what is wrong with a headset for as long as it is. */
export class HeadsetWarnings {
  /** The open notifications: by headset and text, and by device. */
  private readonly ofHeadsets = new Map<string, Map<string, string>>();
  private readonly ofDevices = new Map<string, string>();

  constructor(private readonly notifications: Pick<NotificationService, 'publishWarn' | 'remove'>) {}

  /** The warning stays when its headset goes, as it may tell why. */
  updateHeadsetWarningsWithProfile(headsets: readonly HeadsetInfo[]): void {
    if (!headsets.length) for (const shown of this.ofHeadsets.values()) this.removeAllBut([], shown);
    for (const { headsetId, label, warnings } of headsets) {
      const shown = this.ofHeadsets.get(headsetId) ?? new Map<string, string>();
      this.ofHeadsets.set(headsetId, shown);
      this.removeAllBut(warnings, shown);
      for (const key of warnings) {
        if (!shown.has(key)) shown.set(key, this.notifications.publishWarn([{ msg: label }, { key }]));
      }
    }
  }

  updateHeadsetWarningsWithoutProfile(warnings: readonly HeadsetWarning[]): void {
    this.removeAllBut(
      warnings.map(({ deviceId }) => deviceId),
      this.ofDevices,
    );
    for (const { deviceId, msgKey: key, msgArgs: args } of warnings) {
      if (!this.ofDevices.has(deviceId)) {
        this.ofDevices.set(deviceId, this.notifications.publishWarn([{ key, args }]));
      }
    }
  }

  private removeAllBut(wanted: readonly string[], shown: Map<string, string>): void {
    for (const [key, notification] of shown) {
      if (wanted.includes(key)) continue;
      this.notifications.remove(notification);
      shown.delete(key);
    }
  }
}
