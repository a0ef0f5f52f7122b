import { entityApp } from '#ui/forms/contract/entity-screen';

export const dialplanEntryApp = entityApp('DialplanEntry', () =>
  import('../dial-plans').then((file) => file.dialplanEntryScreen),
);
export const timedSoundFileApp = entityApp('TimedSoundFile', () =>
  import('../sound-files').then((file) => file.timedSoundFileScreen),
);
export const positionSoundFileApp = entityApp('PositionAnnouncementSoundFile', () =>
  import('../call-positions').then((file) => file.positionSoundFileScreen),
);
export const phoneKeyApp = entityApp('ButtonConfiguration', () =>
  import('../phones/phone-keys').then((file) => file.phoneKeyScreen),
);

const wideApp: typeof entityApp = (name, loadScreen, options) =>
  entityApp(name, loadScreen, { ...options, needsRoom: true });

/** The screens for lines, devices and whatever they use. */
export const telephonyApps = [
  wideApp('Route', () => import('../routes/route-screen').then((file) => file.routeScreen), {
    pageSize: 15,
    classes: {
      PersonRoute: { routeType: 'PersonRoute' },
      GroupRoute: { routeType: 'GroupRoute' },
      OutgoingRoute: { routeType: 'OutgoingRoute' },
    },
  }),
  wideApp('Device', () => import('../devices/device-screen').then((file) => file.deviceScreen), {
    pageSize: 15,
    classes: {
      SipPhone: { listType: 'SipPhone' },
      AnsweringMachine: { listType: 'AnsweringMachine' },
      ConferenceRoom: { listType: 'ConferenceRoom' },
      SipClient: { listType: 'SipClient' },
      Fax: { listType: 'Fax' },
      ScriptDevice: { listType: 'ScriptDevice' },
      BridgeDevice: { listType: 'Bridge' },
    },
  }),
  wideApp('AutoconfigDevice', () => import('../phones/phone-screen').then((file) => file.phoneScreen), {
    pageSize: 15,
  }),
  phoneKeyApp,
  wideApp('VoipDomain', () => import('../domains/domain-screen').then((file) => file.domainScreen)),
  wideApp('Dialplan', () => import('../dial-plans').then((file) => file.dialplanScreen)),
  dialplanEntryApp,
  wideApp('SoundFile', () => import('../sound-files').then((file) => file.soundFileScreen)),
  timedSoundFileApp,
  wideApp('NumberList', () => import('../number-lists').then((file) => file.numberListScreen)),
  wideApp('CallPositionGroup', () =>
    import('../call-positions').then((file) => file.callPositionGroupScreen),
  ),
  wideApp('CallPositionAnnouncement', () =>
    import('../call-positions').then((file) => file.callPositionAnnouncementScreen),
  ),
  positionSoundFileApp,
  wideApp('ConferenceRoomProfile', () =>
    import('../conference-profiles').then((file) => file.conferenceProfileScreen),
  ),
  wideApp('OutgoingFaxMessage', () => import('../faxes').then((file) => file.faxScreen), {
    newestBy: 'date',
  }),
];
