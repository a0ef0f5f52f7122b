import { EventDispatcher, type Remover } from '#foundation/contract/events';
import type { IpcBase } from '#foundation/contract/ipc';
import { getLogger } from '#foundation/contract/logging';

export type ReloadReason = 'ClearCache' | 'LanguageChange';

const channel = 'reload';
const log = getLogger('ReloadHelperService');

/** Begins all windows anew, for what cannot change while they show it. */
export class ReloadHelperService {
  readonly onReload = new EventDispatcher<ReloadReason>();
  readonly destroy: Remover;

  constructor(private readonly ipc?: IpcBase) {
    this.destroy = ipc?.on(channel, (_, reason: ReloadReason) => this.onReload.trigger(reason)) ?? (() => {});
  }

  requestReload(reason: ReloadReason): void {
    log.i(`Reload requested: ${reason}`)();
    if (this.ipc) this.ipc.broadcast(channel, reason);
    else this.onReload.trigger(reason);
  }
}
