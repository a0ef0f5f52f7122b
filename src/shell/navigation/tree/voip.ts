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
    {
      id: 'app.dialplan.list',
      iconCssClass: 'icon-dialplan',
      opens: 'DialplanApp',
      right: 'AccessDialplanPage',
    },
    {
      id: 'app.soundFile.list',
      iconCssClass: 'icon-sound',
      opens: 'SoundFileApp',
      right: 'ReadPersonVoipSoundFiles',
    },
    {
      id: 'app.numberList.list',
      iconCssClass: 'icon-numbers',
      opens: 'NumberListApp',
      right: 'AdminVoipRouteSettings',
    },
    {
      id: 'app.callPositionGroup.list',
      iconCssClass: 'icon-queue',
      opens: 'CallPositionGroupApp',
      right: 'AdminVoipRouteSettings',
    },
    {
      id: 'app.callPositionAnnouncement.list',
      iconCssClass: 'icon-speaker',
      opens: 'CallPositionAnnouncementApp',
      right: 'AdminVoipRouteSettings',
    },
    {
      id: 'app.conferenceRoomProfile.list',
      iconCssClass: 'icon-conference-room',
      opens: 'ConferenceRoomProfileApp',
      right: 'AdminConferenceDevice',
    },
    {
      id: 'app.automaticCallbackRequest.list',
      iconCssClass: 'icon-callback',
      opens: 'AutomaticCallbackRequestApp',
      right: 'Administrator',
    },
    {
      id: 'app.outgoingFaxMessage.list',
      iconCssClass: 'icon-fax',
      opens: 'OutgoingFaxMessageApp',
      right: 'AccessFax2Mail',
    },
  ],
};
