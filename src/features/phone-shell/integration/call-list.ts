import type { CallList } from '#features/calls/contract/call-model';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import type { CallBridge } from '../bridge/call-bridge';
import { snapshotOf } from './call-snapshot';

/** Keeps the phone's call screen up to date; of several lists in one go, only the last one crosses over. */
export class CallListSender {
  private waiting?: CallList;
  private lastSent?: CallList;
  private cancel?: () => void;

  constructor(
    private readonly bridge: Pick<CallBridge, 'updateCallList'>,
    private readonly clock: Clock,
  ) {}

  enqueue(list: CallList): void {
    this.waiting = list;
    this.cancel ??= this.clock.after(1, () => this.flush());
  }

  stop(): void {
    this.cancel?.();
  }

  private flush(): void {
    this.cancel = undefined;
    const list = this.waiting!;
    if (EqualityHelper.equals(list, this.lastSent)) return;
    this.lastSent = list;
    this.bridge.updateCallList({
      serverTime: list.serverTime || 0,
      localTime: list.localTime || 0,
      calls: list.calls.map(snapshotOf).filter((call) => call !== undefined),
    });
  }
}
