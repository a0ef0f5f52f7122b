import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { StoredSetting, StoredSettingInfo } from '#ui/frame/contract/settings-store';
import type { Forward } from '../contract/calls';

const onServer = <T>(key: string): StoredSettingInfo<readonly T[]> => ({
  key,
  storeLocation: 'Server',
  defaultValue: [],
});

/** The ids of those in which the user is muted. */
export const mutedCalls = onServer<string>('mutedCalls');
/** The ids of those on phones where nobody is to hear the user for as long as somebody else is spoken to. */
export const quietCalls = onServer<string>('quietCalls');
/** Those that the user has passed on. */
export const forwardedCalls = onServer<Forward>('forwardedCalls');

/** Nobody has more at a time; those that are over fall off. */
const most = 20;

const log = getLogger('SharedCalls');

type Change<T> = (all: readonly T[]) => readonly T[];

const inTurn = <T>(changes: readonly Change<T>[], all: readonly T[]) =>
  changes.reduce((before, change) => change(before), all);

/** Facts about a person's calls, which all their devices share. A change counts here at once. */
export class SharedCalls<T> {
  private readonly known = new DataEventDispatcher<readonly T[]>([]);
  readonly all = this.known.expose();
  /** Changes that are not stored yet, and count all the same, whatever other devices do. */
  private pending: readonly Change<T>[] = [];

  constructor(private readonly stored?: Pick<StoredSetting<readonly T[]>, 'on' | 'update'>) {
    stored?.on((all) => this.known.triggerIfChanged(inTurn(this.pending, all)));
  }

  /** Is done again, with the same outcome, to what other devices have stored meanwhile. */
  change(change: Change<T>): void {
    const limited: Change<T> = (all) => change(all).slice(-most);
    this.pending = this.stored ? [...this.pending, limited] : [];
    this.known.triggerIfChanged(limited(this.known.value!));
    // With those before it that could not be stored, or they would count again after it.
    const due = () => this.pending.slice(0, this.pending.indexOf(limited) + 1);
    this.stored
      ?.update((all) => inTurn(due(), all))
      .then(() => {
        this.pending = this.pending.slice(due().length);
      })
      .catch((error) => log.reason('Other devices do not know it', error)());
  }
}

export class SharedIds extends SharedCalls<string> {
  readonly has = ({ callId }: { readonly callId: string }): boolean => this.all.value!.includes(callId);

  set(calls: readonly { readonly callId: string }[], on: boolean): void {
    if (calls.every((call) => this.has(call) === on)) return;
    const ids = calls.map(({ callId }) => callId);
    this.change((all) => [...all.filter((id) => !ids.includes(id)), ...(on ? ids : [])]);
  }
}
