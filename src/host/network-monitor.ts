import * as os from 'node:os';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';

export type NetworkInterfaces = ReadonlyMap<string, readonly os.NetworkInterfaceInfo[]>;

const log = getLogger('NetworkMonitor');

/** Watches the machine's network, as an error report is hard to read without it. */
export class NetworkMonitorImpl {
  /** Says which interfaces came, went or changed. */
  readonly onNetworkChange = new EventDispatcher<string>();
  readonly networkInterfaces = new DataEventDispatcher<NetworkInterfaces>();
  /** The machine's own address in the company's network. */
  internalIp: string | undefined;

  constructor(private readonly read: typeof os.networkInterfaces = os.networkInterfaces) {
    this.enumerate();
    setInterval(() => this.enumerate(), 1000);
  }

  private enumerate(): void {
    const before = this.networkInterfaces.value;
    let now: NetworkInterfaces;
    try {
      now = new Map(Object.entries(this.read()).map(([name, addresses = []]) => [name, addresses]));
    } catch (error) {
      if (this.internalIp !== 'failed to detect') log.reason('Get internal IP', error)();
      this.internalIp = 'failed to detect';
      return;
    }
    this.detectInternalIp(now);
    if (EqualityHelper.equals(now, before)) return;
    this.networkInterfaces.trigger(now);
    if (before) this.onNetworkChange.trigger(describeChange(before, now));
  }

  private detectInternalIp(interfaces: NetworkInterfaces): void {
    const all = [...interfaces.values()].flat();
    const address =
      all.find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? 'not found';
    if (address === this.internalIp) return;
    this.internalIp = address;
    log.i(`New internal IP detected: ${address}`)();
  }
}

function describeChange(before: NetworkInterfaces, now: NetworkInterfaces): string {
  const added = [...now.keys()].filter((name) => !before.has(name));
  const removed = [...before.keys()].filter((name) => !now.has(name));
  const changed = [...now.keys()].filter(
    (name) => before.has(name) && !EqualityHelper.equals(now.get(name), before.get(name)),
  );
  const parts = Object.entries({ added, removed, changed }).filter(([, names]) => names.length);
  return ['interfaces', ...parts.map(([what, names]) => `${what} ${names.join(', ')}`)].join(' ');
}
