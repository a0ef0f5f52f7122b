import { DestroyRef, inject } from '@angular/core';
import type { IEvent, ISettableDataEvent } from '#foundation/contract/events';

/** On this device, with the user on the server, or with the user's active routing profile. */
export type StoreLocation = 'Local' | 'Server' | 'ServerProfile';

/** Describes a setting once, beside the code that owns it. */
export interface StoredSettingInfo<T> {
  /** Unique in the whole program, and kept for ever: users have values stored under it. */
  readonly key: string;
  readonly storeLocation: StoreLocation;
  readonly defaultValue: T;

  // Only for values that are no plain data.
  readonly toJson?: (value: T) => unknown;
  readonly fromJson?: (json: unknown) => T;
}

/**
 * The holder ends it when done; the stored value stays. Handlers hear of it once the store has answered, until then
 * `value` is the default.
 */
export interface StoredSetting<T> extends ISettableDataEvent<T> {
  readonly value: T;
  /**
   * Changes a part of what is stored; waits until that is known, or the default would take its place. `change` runs again
   * when another window or device was faster.
   */
  update(change: (stored: T) => T): Promise<T>;
  destroy(): void;
}

export abstract class SettingsStoreService {
  /** Follows the setting wherever it changes; `onSet` runs after storing and decides what `set` answers. */
  abstract dataEvent<T>(info: StoredSettingInfo<T>, onSet?: (value: T) => Promise<T>): StoredSetting<T>;

  /** Deletes what this device keeps of this login, in all windows; what the server keeps stays. */
  abstract clear(): Promise<void>;
  abstract readonly onClear: IEvent;
}

/** A setting for as long as the one who asks is there. */
export function injectSetting<T>(info: StoredSettingInfo<T>): StoredSetting<T> {
  const setting = inject(SettingsStoreService).dataEvent(info);
  inject(DestroyRef).onDestroy(() => setting.destroy());
  return setting;
}
