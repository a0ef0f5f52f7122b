import type { IceCandidate } from '../../src/api/messages/call-signals';

/** The few things that the server reads and changes in session descriptions. */

/** Changes exactly when the client begins a new transport. */
export const transportOf = (sdp: string) => /^a=ice-ufrag:(\S+)/m.exec(sdp)?.[1];

export const hasCandidates = (sdp: string) => /^a=candidate:/m.test(sdp);

/** They come later, one by one. */
export const announcesCandidates = (sdp: string) => /^a=ice-options:.*\btrickle\b/m.test(sdp);

/** Each candidate belongs to the media section that its `mid` names. */
export function addCandidates(sdp: string, candidates: readonly IceCandidate[]): string {
  return sdp
    .split(/(?=^m=)/m)
    .map((section) => {
      const mid = /^a=mid:(\S+)/m.exec(section)?.[1];
      const lines = candidates.filter(({ sdpMid, candidate }) => mid === sdpMid && candidate);
      if (!mid || !lines.length) return section;
      return `${section}${lines.map(({ candidate }) => `a=${candidate}\r\n`).join('')}a=end-of-candidates\r\n`;
    })
    .join('');
}

const direction = /^a=(sendrecv|sendonly|recvonly|inactive)(?=\r?$)/gm;

/** Nothing flows any more, either way. */
export const isHeld = (sdp: string) => (sdp.match(direction) ?? []).every((line) => line === 'a=inactive');

/** Whoever is held may hear something, but has nothing to look at. */
export const setDirection = (sdp: string, wanted: 'sendrecv' | 'sendonly' | 'inactive') =>
  sdp
    .split(/(?=^m=)/m)
    .map((section) => section.replace(direction, `a=${section.startsWith('m=audio') ? wanted : 'inactive'}`))
    .join('');
