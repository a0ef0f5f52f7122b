import type { IceCandidate } from '#api/messages/call-signals';

/** The few things that the server reads and changes in session descriptions. */

/** Changes exactly when the client begins a new transport. */
export const transportOf = (sdp: string) => /^a=ice-ufrag:(\S+)/m.exec(sdp)?.[1];

export const hasCandidates = (sdp: string) => /^a=candidate:/m.test(sdp);

/** They come later, one by one. */
export const announcesCandidates = (sdp: string) => /^a=ice-options:.*\btrickle\b/m.test(sdp);

const sections = (sdp: string) => sdp.split(/(?=^m=)/m);

/** Each candidate belongs to the media section that its `mid` names. */
export function addCandidates(sdp: string, candidates: readonly IceCandidate[]): string {
  return sections(sdp)
    .map((section) => {
      const mid = /^a=mid:(\S+)/m.exec(section)?.[1];
      const lines = candidates.filter(({ sdpMid, candidate }) => mid === sdpMid && candidate);
      if (!mid || !lines.length) return section;
      return `${section}${lines.map(({ candidate }) => `a=${candidate}\r\n`).join('')}a=end-of-candidates\r\n`;
    })
    .join('');
}

const direction = /^a=(sendrecv|sendonly|recvonly|inactive)(?=\r?$)/m;

/** The data channel goes on, whatever direction a browser writes there. */
const isMedia = (section: string) => /^m=(audio|video)/.test(section);

/** Nothing flows any more, either way. */
export const isHeld = (sdp: string) =>
  sections(sdp)
    .filter(isMedia)
    .every((section) => direction.exec(section)?.[1] === 'inactive');

/** Whoever is held may hear something, but has nothing to look at. */
export const setDirection = (sdp: string, wanted: 'sendrecv' | 'sendonly' | 'inactive') =>
  sections(sdp)
    .map((section) => {
      const next = section.startsWith('m=audio') ? wanted : 'inactive';
      return isMedia(section) ? section.replace(direction, `a=${next}`) : section;
    })
    .join('');
