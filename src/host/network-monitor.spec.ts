import type { NetworkInterfaceInfo, networkInterfaces } from 'node:os';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NetworkMonitorImpl } from './network-monitor';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('follows the network of the machine', () => {
  const address = (text: string, internal = false) =>
    [{ address: text, family: 'IPv4', internal }] as NetworkInterfaceInfo[];
  const lo = address('127.0.0.1', true);
  const read = vi.fn<typeof networkInterfaces>(() => ({ lo }));
  const monitor = new NetworkMonitorImpl(read);
  const changes: string[] = [];
  monitor.onNetworkChange.on((change) => changes.push(change));
  const addresses = [monitor.internalIp];

  const steps: (typeof networkInterfaces)[] = [
    () => ({ lo, eth0: address('10.0.0.5') }),
    () => ({ lo, eth0: address('10.0.0.6'), wlan0: address('10.1.0.5') }),
    () => {
      throw new Error('Too many open files');
    },
    () => ({ wlan0: address('10.1.0.5') }),
  ];
  for (const step of steps) {
    read.mockImplementation(step);
    vi.advanceTimersByTime(3000);
    addresses.push(monitor.internalIp);
  }
  expect(addresses).toEqual(['not found', '10.0.0.5', '10.0.0.6', 'failed to detect', '10.1.0.5']);
  expect(changes).toEqual([
    'interfaces added eth0',
    'interfaces added wlan0 changed eth0',
    'interfaces removed lo, eth0',
  ]);
});
