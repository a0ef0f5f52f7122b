const roomConference = /^roomconference[\d-]+$/i;

/** The address without the part that names a device or, in a room, the member's nickname. */
const getBareJid = (jid = ''): string => {
  const end = jid.indexOf('/');
  return end < 0 ? jid : jid.slice(0, end);
};

const getBareJidLowerCase = (jid?: string): string => getBareJid(jid).toLowerCase();

/** What stands before the domain. */
const getAccount = (jid?: string): string => getBareJid(jid).replace(/@.*$/, '');

const getDomain = (jid?: string): string => getBareJidLowerCase(jid).replace(/^.*@/, '');

/** Chat addresses, as in `jonas.keller@orvane.example/phone`. */
export const JidHelper = {
  getBareJid,
  getBareJidLowerCase,
  getAccount,
  getDomain,

  /** What stands behind the bare address; in a room the member's nickname. */
  getRessource: (jid = ''): string => jid.slice(getBareJid(jid).length + 1),

  bareJidEquals: (a: string | undefined, b: string | undefined): boolean =>
    !!a && !!b && getBareJidLowerCase(a) === getBareJidLowerCase(b),

  /** Guests choose their names themselves, maybe that of a colleague; nothing but this tells them apart. */
  foreignAddress: (jid: string | undefined, ownJid: string | undefined): string | undefined =>
    jid && ownJid && getDomain(jid) !== getDomain(ownJid) ? getBareJid(jid) : undefined,

  isValidBareJid: (jid: string | undefined): boolean => /^[^\s@/"&'<>:]+@[^\s@/]+$/.test(jid ?? ''),

  getRoomConferenceNumber: (roomJid: string): string => `roomconference${getAccount(roomJid)}`,

  /** The room of these in which that is the number of everybody. */
  roomOfConference: (number: string, roomJids: Iterable<string> = []): string | undefined =>
    [...roomJids].find(
      (jid) => JidHelper.getRoomConferenceNumber(jid).toLowerCase() === number.toLowerCase(),
    ),

  /** The number under which one can call everybody in a room. */
  isRoomConferenceNumber: (number: string | undefined): boolean => roomConference.test(number ?? ''),
};
