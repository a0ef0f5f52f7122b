import type { Signal } from '@angular/core';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** The newest come first; nobody looks for one that was marked hundreds of entries ago. */
const maxFlagged = 500;

const flaggedEntries: StoredSettingInfo<readonly string[]> = {
  key: 'flaggedTimelineEntries',
  storeLocation: 'Server',
  defaultValue: [],
};

export function toggleFlag(flagged: readonly string[], referenceId: string): readonly string[] {
  const others = flagged.filter((id) => id !== referenceId);
  return others.length < flagged.length ? others : [referenceId, ...flagged].slice(0, maxFlagged);
}

/** The entries that the user has marked, on all their devices. */
export function followFlags(): {
  readonly flagged: Signal<readonly string[]>;
  toggle(referenceId: string): Promise<unknown>;
} {
  const setting = injectSetting(flaggedEntries);
  return {
    flagged: dataEventToSignal(setting),
    toggle: (referenceId) => setting.update((flagged) => toggleFlag(flagged, referenceId)),
  };
}
