import { computed, type Signal, signal } from '@angular/core';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** The newest come first; nobody looks for one that was marked hundreds of entries ago. */
const maxFlagged = 500;

const flaggedEntries: StoredSettingInfo<readonly string[]> = {
  key: 'flaggedTimelineEntries',
  storeLocation: 'Server',
  defaultValue: [],
};

/** An entry, and whether it is to be marked. */
type FlagChange = readonly [referenceId: string, isWanted: boolean];

function changeFlag(flagged: readonly string[], [referenceId, isWanted]: FlagChange): readonly string[] {
  if (flagged.includes(referenceId) === isWanted) return flagged;
  return isWanted
    ? [referenceId, ...flagged].slice(0, maxFlagged)
    : flagged.filter((id) => id !== referenceId);
}

/** The entries that the user has marked, on all their devices. */
export function followFlags(): {
  readonly flagged: Signal<readonly string[]>;
  toggle(referenceId: string): Promise<void>;
} {
  const setting = injectSetting(flaggedEntries);
  const stored = dataEventToSignal(setting);
  /** Not stored yet, as far as this window knows. */
  const changes = signal<readonly FlagChange[]>([]);
  const flagged = computed(() => changes().reduce(changeFlag, stored()));
  return {
    flagged,
    async toggle(referenceId) {
      const change: FlagChange = [referenceId, !flagged().includes(referenceId)];
      changes.update((all) => [...all, change]);
      try {
        await setting.update((latest) => changeFlag(latest, change));
      } finally {
        changes.update((all) => all.filter((one) => one !== change));
      }
    },
  };
}
