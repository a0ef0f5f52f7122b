import type { PlannedEntry } from './planned-entry';

/** Lines, devices, and the domains that they belong to. */
export const voip: PlannedEntry = {
  id: 'navigation.voip',
  entries: [
    {
      id: 'app.voipDomain.list',
      iconCssClass: 'icon-globe',
      opens: 'VoipDomainApp',
      right: 'Administrator',
    },
    { id: 'app.route.list', iconCssClass: 'icon-route', opens: 'RouteApp', right: 'AdminVoipRouteSettings' },
    {
      id: 'app.device.list',
      iconCssClass: 'icon-deskphone',
      opens: 'DeviceApp',
      right: 'ReadCompanyVoipDevices',
    },
    {
      id: 'app.autoconfigDevice.list',
      iconCssClass: 'icon-device',
      opens: 'AutoconfigDeviceApp',
      right: 'AccessVoipAutoconfigDevicePage',
    },
  ],
};
