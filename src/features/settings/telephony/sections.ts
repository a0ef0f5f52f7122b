import type { Device } from '#api/messages/devices';
import type { SettingsConditions, SettingsSectionDescriptor } from '../contract/sections';

export const hasLine = ({ telephony }: SettingsConditions) => !!telephony?.routeSettings?.length;

const hasDevice =
  (className: string) =>
  ({ telephony }: SettingsConditions) => {
    const isOne = (device: Device) => device.getClassName() === className;
    const { devices = [], groupDevices = [] } = telephony ?? {};
    return devices.some(isOne) || (className === 'AnsweringMachine' && groupDevices.some(isOne));
  };

export const telephonySections: readonly SettingsSectionDescriptor[] = [
  {
    id: 'dialoutDevice',
    isNamedByFirst: true,
    storageLocation: 'Local',
    isAllowed: hasLine,
    load: () => import('./dialling.component').then((file) => file.DiallingComponent),
  },
  {
    id: 'activeRoute',
    isNamedByFirst: true,
    storageLocation: 'Profile',
    isAllowed: ({ telephony }) => (telephony?.routeSettings?.length ?? 0) > 1,
    load: () => import('./outgoing-number.component').then((file) => file.OutgoingNumberComponent),
  },
  {
    id: 'dndKnockRedirect',
    storageLocation: 'Profile',
    isAllowed: hasLine,
    load: () => import('./dnd-knock-settings.component').then((file) => file.DndKnockSettingsComponent),
  },
  {
    id: 'answeringMachine',
    storageLocation: 'Server',
    isAllowed: hasDevice('AnsweringMachine'),
    load: () => import('./voice-box-settings.component').then((file) => file.VoiceBoxSettingsComponent),
  },
  {
    id: 'hideCallerId',
    storageLocation: 'Route',
    isAllowed: hasLine,
    load: () => import('./manage-hide-caller-id.component').then((file) => file.ManageHideCallerIdComponent),
  },
  {
    id: 'teamBooking',
    storageLocation: 'Server',
    isAllowed: ({ telephony }) => !!telephony?.teamInfos?.length,
    load: () => import('../shared/team-booking.component').then((file) => file.TeamBookingComponent),
  },
  {
    id: 'quickDial',
    isNamedByFirst: true,
    storageLocation: 'User',
    isAllowed: hasLine,
    load: () =>
      import('../quick-dial/quick-dial-settings.component').then((file) => file.QuickDialSettingsComponent),
  },
  {
    id: 'ownAutoConfigDevices',
    storageLocation: 'Server',
    isAllowed: ({ hasDeskPhones }) => hasDeskPhones,
    load: () =>
      import('./own-autoconfig-devices.component').then((file) => file.OwnAutoconfigDevicesComponent),
  },
  {
    id: 'parallelDevices',
    storageLocation: 'Server',
    isAllowed: hasDevice('BridgeDevice'),
    load: () => import('./parallel-devices.component').then((file) => file.ParallelDevicesComponent),
  },
  {
    id: 'sipClients',
    storageLocation: 'Server',
    isAllowed: ({ telephony }) =>
      !!telephony?.sipClientOnlineStatuses?.some(({ allowChange }) => allowChange),
    load: () => import('./sip-clients.component').then((file) => file.SipClientsComponent),
  },
  {
    id: 'webRtcDevices',
    storageLocation: 'Local',
    isAllowed: (at) => hasLine(at) && at.hasRight('WebRTC'),
    load: () => import('./active-accounts.component').then((file) => file.ActiveAccountsComponent),
  },
];
