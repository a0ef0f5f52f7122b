/*
 * Declares the telephony sections of the settings and the conditions under which each is offered.
 * An entry joins an id and a kind of storage with a `when` predicate and a `load` function that
 * imports its component on demand. The predicates look at lines, devices, teams, SIP clients or
 * rights; those that read the telephony data give false while it is missing.
 */
import type { Device } from '../../../api/messages/devices';
import type { SettingsConditions, SettingsSection } from '../contract/sections';

export const hasLine = ({ telephony }: SettingsConditions) => !!telephony?.routeSettings?.length;

/**
 * The first call fixes the class name, the second is the predicate that `when` needs. Group
 * devices count for answering machines only: a 'BridgeDevice' found just among `groupDevices` does
 * not bring up its section.
 */
const hasDevice =
  (className: string) =>
  ({ telephony }: SettingsConditions) => {
    const isOne = (device: Device) => device.getClassName() === className;
    const { devices = [], groupDevices = [] } = telephony ?? {};
    return devices.some(isOne) || (className === 'AnsweringMachine' && groupDevices.some(isOne));
  };

export const telephonySections: readonly SettingsSection[] = [
  {
    id: 'dialoutDevice',
    storage: 'Local',
    when: hasLine,
    // The import sits inside the function, so declaring the section does not load the component.
    load: () => import('./dialling.component').then((file) => file.DiallingComponent),
  },
  {
    id: 'dndKnockRedirect',
    storage: 'Profile',
    when: hasLine,
    load: () => import('./dnd.component').then((file) => file.DndComponent),
  },
  {
    id: 'answeringMachine',
    storage: 'Server',
    when: hasDevice('AnsweringMachine'),
    load: () => import('./voice-boxes.component').then((file) => file.VoiceBoxesComponent),
  },
  {
    id: 'hideCallerId',
    storage: 'Route',
    when: hasLine,
    load: () => import('./caller-id.component').then((file) => file.CallerIdComponent),
  },
  {
    id: 'teamBooking',
    storage: 'Server',
    when: ({ telephony }) => !!telephony?.teamInfos?.length,
    load: () => import('../shared/teams.component').then((file) => file.TeamsComponent),
  },
  {
    id: 'quickDial',
    storage: 'User',
    when: hasLine,
    load: () =>
      import('../quick-dial/quick-dial-settings.component').then((file) => file.QuickDialSettingsComponent),
  },
  {
    id: 'ownAutoConfigDevices',
    storage: 'Server',
    when: ({ hasDeskPhones }) => hasDeskPhones,
    load: () => import('./desk-phones.component').then((file) => file.DeskPhonesComponent),
  },
  {
    id: 'parallelDevices',
    storage: 'Server',
    when: hasDevice('BridgeDevice'),
    load: () => import('./parallel-devices.component').then((file) => file.ParallelDevicesComponent),
  },
  {
    id: 'sipClients',
    storage: 'Server',
    // One client that may be changed is enough; a list in which all are fixed hides the section.
    when: ({ telephony }) => !!telephony?.sipClientOnlineStatuses?.some(({ allowChange }) => allowChange),
    load: () => import('./sip-clients.component').then((file) => file.SipClientsComponent),
  },
  {
    id: 'webRtcDevices',
    storage: 'Local',
    when: (at) => hasLine(at) && at.hasRight('WebRTC'),
    load: () => import('./logins.component').then((file) => file.LoginsComponent),
  },
];
