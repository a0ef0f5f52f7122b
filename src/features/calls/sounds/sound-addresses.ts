import {
  type AudioNotificationSettings,
  defaultSounds,
  type RingtonesById,
} from '../contract/sound-settings';

const files = [
  'chatMessageNotificationFile',
  'ringToneFile',
  'callWaitingFile',
  'hangupFile',
  'dialToneFile',
  'internalCallFile',
] as const;

/** The sound that came with former versions, and does no longer. */
const formerMessageSound = /.v2\/data\/assets\/general\/sound-files\/WindChimes\.mp3/;

/** Former versions stored some addresses before they knew the server's. */
export const repairAddress = (file: string, dataUrl: string) =>
  file.startsWith('undefined') ? dataUrl + file.slice('undefined'.length) : file;

/** Development servers change their port and scheme from day to day. */
export function toThisServer(file: string, baseUrl: string): string {
  const [, scheme, port] = /^(https?):.*:(819\d)/.exec(baseUrl) ?? [];
  return port && scheme ? file.replace(/819\d/, port).replace(/https?/, scheme) : file;
}

/** Lets every stored address lead to a sound again. */
export function mapAddresses(
  settings: AudioNotificationSettings,
  repair: (file: string) => string,
): AudioNotificationSettings {
  const repairAll = (tones: RingtonesById): RingtonesById =>
    Object.fromEntries(
      Object.entries(tones).map(([id, tone]) => [
        id,
        { ...tone, ringtoneFile: tone.ringtoneFile && repair(tone.ringtoneFile) },
      ]),
    );
  const repaired = Object.fromEntries(
    files.flatMap((name) => {
      const file = settings[name];
      return file ? [[name, repair(file)]] : [];
    }),
  );
  const message = repaired.chatMessageNotificationFile ?? '';
  return {
    ...settings,
    ...repaired,
    ...(formerMessageSound.test(message) && {
      chatMessageNotificationFile: defaultSounds.chatMessageNotificationFile,
    }),
    routeRingtoneSettings: repairAll(settings.routeRingtoneSettings),
    contactRingtoneSettings: repairAll(settings.contactRingtoneSettings),
  };
}
