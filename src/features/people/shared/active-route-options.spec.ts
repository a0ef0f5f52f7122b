import { expect, it } from 'vitest';
import { DeviceSettings } from '#api/messages/call-actions';
import { EntityDisplay } from '#api/messages/data-access';
import { RouteSettings } from '#api/messages/routes';
import { toActiveRouteOptions } from './active-route-options';

const displays = [
  EntityDisplay.of({ type: 'GroupRoute', id: 1, fullDisplay: 'Buchhaltung' }),
  EntityDisplay.of({ type: 'PersonRoute', id: 2, fullDisplay: 'Anna Berg' }),
  EntityDisplay.of({ type: 'PersonRoute', id: 3, fullDisplay: 'Anna Berg, Fax' }),
  EntityDisplay.of({ type: 'Fax', id: 9 }),
];

it('offers the own line first, and last what only takes faxes', () => {
  const routes = [1, 2, 3].map((routeId) =>
    RouteSettings.of({ routeId, deviceSettings: [DeviceSettings.of({ deviceId: routeId === 3 ? 9 : 8 })] }),
  );
  const options = toActiveRouteOptions(routes, {
    get: (_, id) => displays.find((display) => display.id === id),
    getCssIcon: () => undefined,
  });
  expect(options.map(({ label }) => label)).toEqual(['Anna Berg', 'Buchhaltung', 'Anna Berg, Fax']);
});
