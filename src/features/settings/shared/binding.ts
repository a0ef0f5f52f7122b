import { computed, inject, type Signal, signal, untracked } from '@angular/core';
import type { Settings } from '#api/messages/users';
import { EqualityHelper } from '#foundation/contract/equality';
import type { ISettableDataEvent } from '#foundation/contract/events';
import { PromiseHelper } from '#foundation/contract/promises';
import type { NotificationText } from '#ui/frame/contract/notification';
import { errorLines, NotificationService } from '#ui/frame/contract/notifications';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { Failures } from '#ui/frame/shared/request';
import { type UserSetting, UserSettingsPersistService } from '../contract/user-settings';

/** What a control shows and changes. */
export interface SettingBinding<T> {
  /** The user's choice at once, and again the old value when it could not be stored. */
  readonly value: Signal<T | undefined>;
  readonly processing: Signal<boolean>;
  /** Whether the user has chosen something else than is usual. */
  readonly changed?: Signal<boolean>;
  /** Why the last choice was refused. */
  readonly problem?: Signal<NotificationText | undefined>;
  /** With the name that stands beside the control, for when it fails. */
  set(value: T, name?: string | null): Promise<void>;
}

/** A value that has parts, each of which can be changed alone. */
export interface WholeBinding<T> extends SettingBinding<T> {
  /** Lays a change over what is stored. */
  update(change: (stored: T) => T): Promise<unknown>;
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
  { fallback, errorKey }: BindingOptions<T> = {},
): WholeBinding<T> {
  const failures = new Failures(inject(NotificationService));
  const wanted = signal<{ readonly value: T } | undefined>(undefined);
  const value = computed(() => wanted()?.value ?? stored() ?? fallback);
  const problem = signal<NotificationText | undefined>(undefined);
  const set = async (choice: T, name?: string | null) => {
    const named = name ? { key: 'settings.notStored.named', args: name } : { key: 'settings.notStored' };
    const failure = errorKey ? { key: errorKey } : named;
    problem.set(undefined);
    if (EqualityHelper.equals(choice, untracked(value))) return;
    const mine = { value: choice };
    wanted.set(mine);
    try {
      await request(choice);
      failures.takeBack(failure);
    } catch (error) {
      // What is refused at once has to be drawn before it can be taken back.
      await PromiseHelper.delay(0);
      // Whoever has chosen another value meanwhile hears how that goes; without a value, each request is about something else.
      if (untracked(wanted) !== mine && untracked(stored) !== undefined) return;
      failures.tell(error, failure);
      problem.set(errorLines(error).find(({ key }) => key) ?? failure);
    } finally {
      // A later choice is still on its way.
      if (untracked(wanted) === mine) wanted.set(undefined);
    }
  };
  return {
    value,
    processing: computed(() => !!wanted()),
    problem: problem.asReadonly(),
    set,
    async update(change) {
      const whole = untracked(value);
      if (whole !== undefined) await set(change(whole));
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
export function bindStored<T>(info: StoredSettingInfo<T>, options?: BindingOptions<T>): WholeBinding<T> {
  const setting = injectSetting(info);
  const binding = bindSetting<T>(setting, { fallback: info.defaultValue, ...options });
  // What is shown may still be the default.
  return { ...binding, update: (change) => setting.update(change) };
}

/** One of those that the server keeps in the user's own record. */
export function bindUserSetting<K extends UserSetting>(name: K): SettingBinding<NonNullable<Settings[K]>> {
  const service = inject(UserSettingsPersistService);
  const stored = dataEventToSignal(service.userSettings);
  return bindRequest(
    computed(() => stored()?.[name] ?? undefined),
    (value) => service.schedulePersist(name, value),
    { errorKey: 'generic.save.fail' },
  );
}

/** One field of a setting that is stored as a whole. */
export function bindPart<T extends object, K extends keyof T>(
  { value, update }: WholeBinding<T>,
  name: K,
): SettingBinding<T[K]> {
  return bindRequest(
    computed(() => value()?.[name]),
    (part) => update((stored) => ({ ...stored, [name]: part })),
  );
}
