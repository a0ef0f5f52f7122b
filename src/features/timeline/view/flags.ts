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

function toggleFlag(flagged: readonly string[], referenceId: string): readonly string[] {
  const others = flagged.filter((id) => id !== referenceId);
  return others.length < flagged.length ? others : [referenceId, ...flagged].slice(0, maxFlagged);
}

/** The entries that the user has marked, on all their devices. */
export function followFlags(): {
  readonly flagged: Signal<readonly string[]>;
  toggle(referenceId: string): Promise<void>;
} {
  const setting = injectSetting(flaggedEntries);
  const stored = dataEventToSignal(setting);
  /** Not stored yet. */
  const toggled = signal<readonly string[]>([]);
  return {
    flagged: computed(() => toggled().reduce(toggleFlag, stored())),
    async toggle(referenceId) {
      toggled.update((all) => [...all, referenceId]);
      try {
        await setting.update((flagged) => toggleFlag(flagged, referenceId));
      } finally {
        toggled.update((all) => all.toSpliced(all.indexOf(referenceId), 1));
      }
    },
  };
}
