import { randomBytes } from 'node:crypto';

/**
 * What a phone without sound says about its sound. Browsers take it for a line that never quite comes about, and show
 * an open call.
 */
export class QuietMedia {
  private readonly transport = [
    `a=ice-ufrag:${randomBytes(4).toString('hex')}`,
    `a=ice-pwd:${randomBytes(16).toString('hex')}`,
    `a=fingerprint:sha-256 ${randomBytes(32).toString('hex').toUpperCase().match(/../g)!.join(':')}`,
  ];

  offer(): string {
    return toText([
      'v=0',
      'o=- 1 1 IN IP4 127.0.0.1',
      's=-',
      't=0 0',
      'a=group:BUNDLE 0',
      'm=audio 9 UDP/TLS/RTP/SAVPF 111',
      'c=IN IP4 0.0.0.0',
      'a=mid:0',
      ...this.transport,
      'a=setup:actpass',
      'a=sendrecv',
      'a=rtcp-mux',
      'a=rtpmap:111 opus/48000/2',
    ]);
  }

  /** Agrees to everything but pictures. Who began the call has let the other side open the line, and keeps to it. */
  answer(offer: string, began = false): string {
    let picture = false;
    return toText(
      offer.split(/\r?\n/).flatMap((line) => {
        if (line.startsWith('m=')) picture = line.startsWith('m=video');
        if (line.startsWith('a=setup:')) return began ? 'a=setup:passive' : 'a=setup:active';
        if (line.startsWith('a=ice-ufrag:')) return this.transport;
        if (unwanted.test(line)) return [];
        const [, direction] = /^a=(sendrecv|sendonly|recvonly|inactive)$/.exec(line) ?? [];
        if (!direction) return line;
        return `a=${picture ? 'inactive' : opposites[direction]}`;
      }),
    );
  }
}

const unwanted = /^$|^a=(ice-pwd|ice-options|fingerprint|candidate|end-of-candidates|msid|ssrc|ssrc-group)\b/;
const opposites: Readonly<Record<string, string>> = {
  sendrecv: 'sendrecv',
  sendonly: 'recvonly',
  recvonly: 'sendonly',
  inactive: 'inactive',
};

const toText = (lines: readonly string[]) => `${lines.join('\r\n')}\r\n`;
