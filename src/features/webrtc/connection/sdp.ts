/** The few things that we read and change in session descriptions. */

export type Direction = 'sendrecv' | 'sendonly' | 'recvonly' | 'inactive';

export interface MediaSection {
  readonly mid?: string;
  readonly kind: 'audio' | 'video';
  /** 0 for a section that is refused or no longer used. */
  readonly port: number;
  readonly direction?: Direction;
}

/** Sound and picture in their order; the section of the data channel is none of them. */
export function parseMlines(sdp = ''): MediaSection[] {
  return sdp.split(/^(?=m=)/m).flatMap((section) => {
    const [, kind, port] = /^m=(audio|video) (\d+)/.exec(section) ?? [];
    if (!kind) return [];
    const mid = /^a=mid:(\S+)/m.exec(section)?.[1];
    const direction = /^a=(sendrecv|sendonly|recvonly|inactive)\s*$/m.exec(section)?.[1];
    return [{ mid, kind, port: Number(port), direction } as MediaSection];
  });
}

/** Names the far end's transport: another one can't be reached over the connection that led to the former. */
export const fingerprintOf = (sdp: string | undefined) => /^a=fingerprint:(.+?)\s*$/m.exec(sdp ?? '')?.[1];

/** Whoever offers stays ready to begin the encryption. */
export const withActiveSetup = (sdp: string) => sdp.replace('setup:passive', 'setup:active');

/** The telephony of phones stops reading candidates at this line, wherever it stands. */
export function withCandidatesEndLast(sdp: string): string {
  const [line = ''] = /^a=end-of-candidates\r?\n/m.exec(sdp) ?? [];
  return line ? sdp.replace(line, '') + line : sdp;
}

const sends = (direction: Direction = 'sendrecv') => direction === 'sendrecv' || direction === 'sendonly';

const pictures = (sdp: string | undefined) =>
  parseMlines(sdp).filter(({ kind, port }) => kind === 'video' && port > 0);

export const canCarryVideo = (sdp: string | undefined) => pictures(sdp).length > 0;
export const offersVideo = (sdp: string | undefined) =>
  pictures(sdp).some(({ direction }) => sends(direction));
