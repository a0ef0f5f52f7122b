import type { Data, EntityId } from '#api/contract/messages';
import type { EntityDisplay } from '#api/messages/data-access';
import { EqualityHelper } from '#foundation/contract/equality';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import type { TranslateService } from '#foundation/contract/texts';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import type { CallDeviceType } from '../contract/call-control-settings';

export interface DialTargetNames {
  readonly texts: Pick<TranslateService, 'getTranslation'>;
  readonly displayOf: (
    type: 'AnsweringMachine' | 'Person' | 'SoundFile',
    id: string,
  ) => Data<EntityDisplay> | undefined;
  /** The room that is called by a number, if it is one. */
  readonly roomOf: (number: string) => { readonly name?: string; readonly account?: string } | undefined;
}

/** What people read in place of a number that only the server understands. */
function getNumberToDialDisplay(
  number: string | undefined,
  displayName: string | undefined,
  { texts, displayOf, roomOf }: DialTargetNames,
): string {
  if (!number) return '';
  const say = (key: string, name: string | undefined) =>
    [texts.getTranslation(key), name].filter(Boolean).join(' ');
  const [, kind, machine = ''] = /^(listen|record)(.*)/i.exec(number) ?? [];
  if (kind) return say(kind.toLowerCase(), displayOf('AnsweringMachine', machine)?.fullDisplay);
  const [, sound] = /^mediafile(\d+)$/i.exec(number) ?? [];
  if (sound) return displayOf('SoundFile', sound)?.fullDisplay || number;
  const room = roomOf(number);
  if (room) return say('room.conference', room.name || room.account);
  const [, person] = /^adhocConference(\d*)/.exec(number) ?? [];
  if (person !== undefined) return say('person.conference', displayOf('Person', person)?.fullDisplay);
  const [, target] = /^alwaystransfer(.*)/i.exec(number) ?? [];
  return target ?? ((PhonenumberHelper.isSpecialNumber(number) && displayName) || number);
}

type Icons = Pick<EntityDisplayService, 'getCssIcon'>;

const iconOf = (icons: Icons, type: string, id: EntityId | undefined, initial: string) =>
  EqualityHelper.isValidNumberId(id) ? (icons.getCssIcon(type, id, initial) ?? initial) : '';

/** The style class; nothing for what has no id. */
const getRouteIconCss = (icons: Icons, routeId: EntityId | undefined, initial = 'icon-route') =>
  iconOf(icons, 'Route', routeId, initial);
const getDeviceIconCss = (icons: Icons, deviceId: EntityId | undefined, initial = 'icon-device') =>
  iconOf(icons, 'Device', deviceId, initial);

/** For whatever the user phones with; the style class. */
export const deviceTypeIcons: Readonly<Record<CallDeviceType, string>> = {
  WebRTC: 'icon-headset',
  Phone: 'icon-deskphone',
  Mobile: 'icon-mobile',
  SipClient: 'icon-laptop',
  External: 'icon-phone-out',
};

/** Lines, devices and special numbers as people know them. */
export const DialTargetDisplayHelper = { getDeviceIconCss, getNumberToDialDisplay, getRouteIconCss };
