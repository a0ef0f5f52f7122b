import type { NativeConfiguration } from '../bridge/web-rtc-bridge';

const flags = ['enableDscp', 'enableTcp', 'audioJitterBufferFastAccelerate', 'disableIPv6OnWifi'] as const;
const numbers = ['audioJitterBufferMaxPackets', 'maxIPv6Networks'] as const;

/** What the phone's telephony wants to know beside the standard; it finds its servers itself. */
export function toNativeConfiguration(given: object): NativeConfiguration {
  const wanted = given as Readonly<Record<string, unknown>>;
  return Object.fromEntries([
    ...flags.filter((name) => wanted[name] !== undefined).map((name) => [name, !!wanted[name]]),
    ...numbers.filter((name) => typeof wanted[name] === 'number').map((name) => [name, wanted[name]]),
  ]);
}
