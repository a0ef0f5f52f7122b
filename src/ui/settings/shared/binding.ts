import { computed, DestroyRef, inject, type Signal, signal, untracked } from '@angular/core';
import { EqualityHelper } from '../../../foundation/contract/equality';
import type { ISettableDataEvent } from '../../../foundation/contract/events';
import { NotificationService } from '../../notifications/contract/notifications';
import { dataEventToSignal } from '../../shell/contract/signals';
import { SettingsStoreService, type StoredSettingInfo } from '../contract/settings-store';

/** What a control shows and changes. */
export interface SettingBinding<T> {
  /** The user's choice at once, and again the old value when it could not be stored. */
  readonly value: Signal<T | undefined>;
  readonly processing: Signal<boolean>;
  set(value: T): Promise<void>;
}

export interface BindingOptions<T> {
  /** Shown while nothing is stored. */
  readonly fallback?: T;
  /** Of the title when the change fails. */
  readonly errorKey?: string;
}

/** For settings that are changed by asking for it. Runs where `inject` works, as do the others. */
export function bindRequest<T>(
  stored: Signal<T | undefined>,
  request: (value: T) => Promise<unknown>,
  { fallback, errorKey = 'generic.error.errorResponse' }: BindingOptions<T> = {},
): SettingBinding<T> {
  const notifications = inject(NotificationService);
  const wanted = signal<{ readonly value: T } | undefined>(undefined);
  const value = computed(() => wanted()?.value ?? stored() ?? fallback);
  return {
    value,
    processing: computed(() => !!wanted()),
    async set(choice) {
      if (EqualityHelper.equals(choice, untracked(value))) return;
      const mine = { value: choice };
      wanted.set(mine);
      try {
        await request(choice);
      } catch (error) {
        notifications.publishError(error, { key: errorKey });
      } finally {
        // A later choice is still on its way.
        if (untracked(wanted) === mine) wanted.set(undefined);
      }
    },
  };
}

export function bindSetting<T>(
  setting: ISettableDataEvent<T>,
  options?: BindingOptions<T>,
): SettingBinding<T> {
  return bindRequest<T>(dataEventToSignal(setting), (value) => setting.set(value), options);
}

/** A setting of the store, for as long as the component lives. */
export function bindStored<T>(info: StoredSettingInfo<T>, options?: BindingOptions<T>): SettingBinding<T> {
  const setting = inject(SettingsStoreService).dataEvent(info);
  inject(DestroyRef).onDestroy(() => setting.destroy());
  return bindSetting<T>(setting, { fallback: info.defaultValue, ...options });
}

/** One field of a setting that is stored as a whole. */
export function bindPart<T extends object, K extends keyof T>(
  { value, processing, set }: SettingBinding<T>,
  name: K,
): SettingBinding<T[K]> {
  return {
    value: computed(() => value()?.[name]),
    processing,
    async set(part) {
      const whole = untracked(value);
      if (whole) await set({ ...whole, [name]: part });
    },
  };
}
