/** Lines and devices that people tell apart by what they are; all others look like their family. */
const icons: Readonly<Record<string, string>> = {
  PersonRoute: 'icon-route',
  GroupRoute: 'icon-headset',
  OutgoingRoute: 'icon-phone-out',
  SipPhone: 'icon-deskphone',
  SipClient: 'icon-laptop',
  BridgeDevice: 'icon-mobile',
  AnsweringMachine: 'icon-voicemail',
  Fax: 'icon-fax',
  ConferenceRoom: 'icon-conference',
  ScriptDevice: 'icon-dialplan',
  Person: 'icon-person',
  Company: 'icon-company',
};

/** A server may show an entity as another kind than it is, so its style classes come first. */
export const iconOfDisplay = ({
  cssClass = '',
  type = '',
}: {
  readonly cssClass?: string;
  readonly type?: string;
}) =>
  cssClass
    .split(' ')
    .map((name) => icons[name])
    .find(Boolean) ?? icons[type];
