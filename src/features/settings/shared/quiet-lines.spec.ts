import { expect, it } from 'vitest';
import { DeviceSettings } from '#api/messages/call-actions';
import { Fax, SipPhone } from '#api/messages/devices';
import { RouteSettings } from '#api/messages/routes';
import { quietLines } from './quiet-lines';

const [phone, desk, fax] = [SipPhone.of({ id: 1 }), SipPhone.of({ id: 2 }), Fax.of({ id: 3 })];
const line = (dnd: boolean, devices: Readonly<Record<number, boolean>> = {}) =>
  RouteSettings.of({
    dnd,
    deviceSettings: Object.entries(devices).map(([id, dnd]) =>
      DeviceSettings.of({ deviceId: Number(id), dnd }),
    ),
  });

it.each([
  ['None', false, []],
  ['All', true, []],
  // Each line rings by itself.
  ['All', false, [line(true)]],
  ['None', true, [line(false)]],
  ['Some', false, [line(true), line(false)]],
  // A fax is none to talk on.
  ['All', false, [line(true, { 1: true }), line(false, { 3: false })]],
  ['None', false, [line(false, { 1: true, 2: false })]],
  ['All', false, [line(false, { 1: true, 2: true })]],
] as const)('%s of the lines are silent', (expected, dnd, lines) => {
  expect(quietLines({ dnd, routeSettings: [...lines], devices: [phone, desk, fax] })).toBe(expected);
});
