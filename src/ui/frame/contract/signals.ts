import { DestroyRef, effect, inject, type Signal, signal, untracked } from '@angular/core';
import type { Observable } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import { EqualityHelper } from '#foundation/contract/equality';
import type { IDataEvent, ISettableDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { StoredSetting } from './settings-store';

/** Shows what was stored: a new value appears when the event brings it back. */
export type SettableSignal<T> = Signal<T> & {
  set(value: NonNullable<T>): void;
  update(change: (value: T) => NonNullable<T>): void;
};

const log = getLogger('Signals');

/** The one way from a data event into a view; ends with the component that asked. */
export function dataEventToSignal<T>(source: StoredSetting<T>): SettableSignal<T>;
export function dataEventToSignal<T>(source: ISettableDataEvent<T>): SettableSignal<T | undefined>;
export function dataEventToSignal<T>(
  source: ISettableDataEvent<T>,
  options: { initialValue: T },
): SettableSignal<T>;
export function dataEventToSignal<T>(source: IDataEvent<T>): Signal<T | undefined>;
export function dataEventToSignal<T>(source: IDataEvent<T>, options: { initialValue: T }): Signal<T>;
export function dataEventToSignal<T>(
  source: IDataEvent<T> & Partial<ISettableDataEvent<T>>,
  options?: { initialValue: T },
): Signal<T | undefined> {
  const value = signal(options?.initialValue ?? source.value, { equal: EqualityHelper.equals });
  // A known value arrives during the registration, which a template may have caused.
  const remove = untracked(() => source.on((data) => value.set(data)));
  inject(DestroyRef).onDestroy(remove);
  const view = value.asReadonly();
  if (!source.set) return view;

  const set = (data: T) => log.reason('Setting a value', source.set?.(data))();
  const update = (change: (data: T | undefined) => T) => set(change(untracked(value)));
  return Object.assign(view, { set, update });
}

/** The latest value of a stream, which is chosen anew whenever a signal that `choose` reads has changed. */
export function latestOf<T>(choose: () => Observable<T> | undefined): Signal<T | undefined> {
  const latest = signal<T | undefined>(undefined);
  effect((onCleanup) => {
    const stream = choose();
    untracked(() => {
      latest.set(undefined);
      // What was refused leaves its last value on the screen meanwhile.
      const running = stream
        ?.pipe(askAgain((error) => log.reason('What a view shows is refused', error)()))
        .subscribe((value) => latest.set(value));
      onCleanup(() => running?.unsubscribe());
    });
  });
  return latest.asReadonly();
}
