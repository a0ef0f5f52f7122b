import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { StoredSetting, StoredSettingInfo } from '#ui/frame/contract/settings-store';

export const mutedCalls: StoredSettingInfo<readonly string[]> = {
  key: 'mutedCalls',
  storeLocation: 'Server',
  defaultValue: [],
};

/** Nobody has more at a time; those that are over fall off. */
const most = 20;

const log = getLogger('MutedCalls');

/** The ids of the calls in which the user is muted: a fact about a person, which all their devices share. */
export class MutedCalls {
  private readonly known = new DataEventDispatcher<readonly string[]>([]);
  readonly ids = this.known.expose();
  private storing = 0;

  constructor(private readonly stored?: Pick<StoredSetting<readonly string[]>, 'on' | 'update'>) {
    stored?.on((ids) => {
      if (!this.storing) this.known.triggerIfChanged(ids);
    });
  }

  readonly has = ({ callId }: { readonly callId: string }): boolean => this.known.value!.includes(callId);

  set(calls: readonly { readonly callId: string }[], muted: boolean): void {
    if (calls.every((call) => this.has(call) === muted)) return;
    const ids = calls.map(({ callId }) => callId);
    const change = (all: readonly string[]) =>
      [...all.filter((id) => !ids.includes(id)), ...(muted ? ids : [])].slice(-most);
    this.known.trigger(change(this.known.value!));
    if (!this.stored) return;
    this.storing++;
    this.stored
      .update(change)
      .catch((error) => log.reason('Other devices do not know who is muted', error)())
      .finally(() => this.storing--);
  }
}
