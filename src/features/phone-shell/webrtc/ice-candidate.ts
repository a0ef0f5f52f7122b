/*
 * Parses the candidate lines of the shell and wraps them as objects with the members of an
 * RTCIceCandidate. One regular expression, built from small pieces when the module loads, splits a
 * line into its fields. The place within the session description, not the text of the line,
 * decides whether there is a candidate at all. A line that doesn't parse still yields an object,
 * with null in the parsed fields.
 */
import type { CandidateEvent } from '../bridge/web-rtc-bridge';

/** What a candidate line says. */
export interface CandidateFields {
  readonly candidate: string;
  readonly foundation: string;
  readonly component: string;
  readonly protocol: string;
  readonly priority: number;
  readonly address: string;
  readonly port: number;
  readonly type: string;
  readonly relatedAddress?: string;
  readonly relatedPort?: number;
}

const byte = '(?:25[0-5]|2[0-4]\\d|1\\d\\d|[1-9]?\\d)';
const v4 = `(?:${byte}\\.){3}${byte}`;
const group = '[\\da-fA-F]{1,4}';
/** Where groups are left out, no more than seven of them remain. */
const shortened = [0, 1, 2, 3, 4, 5, 6].map((before) => {
  const head = before ? `${group}(?::${group}){${before - 1}}` : '';
  const after = 7 - before;
  // With two groups in front, five may follow: either up to five plain groups, or up to three and
  // then an IPv4 address, which fills the space of two.
  return `${head}::(?:(?:${group}:){0,${Math.max(0, after - 2)}}${v4}|(?:${group}(?::${group}){0,${after - 1}})?)`;
});
/**
 * Eight full groups, six groups with an IPv4 address, the shortened forms, and last seven groups
 * before "::", which the shortened forms leave out because they stop at six in front.
 */
const v6 = [
  `(?:${group}:){7}${group}`,
  `(?:${group}:){6}${v4}`,
  ...shortened.reverse(),
  `${group}(?::${group}){6}::`,
].join('|');
/**
 * A zone such as "%en0" may follow an IPv6 address, not an IPv4 one.
 */
const address = `(?:${v4}|(?:${v6})(?:%[\\w.-]+)?)`;
const token = "[\\w.!%*+`'~-]+";

/**
 * Not anchored, so a leading "a=" and whatever follows the last field are tolerated. There is no
 * global flag, so exec keeps no position between calls and the expression can be shared.
 */
const line = new RegExp(
  `candidate:(?<foundation>[\\w+/-]+)\\s(?<component>\\d{1,5})\\s+(?<protocol>${token})\\s+(?<priority>\\d{1,10})` +
    `\\s+(?<address>${address})\\s+(?<port>\\d{1,5})\\s+typ\\s+(?<type>${token})` +
    `(?:\\s+raddr\\s+(?<relatedAddress>${address})\\s+rport\\s+(?<relatedPort>\\d{1,5}))?`,
);

export function parseIceCandidateLine(candidate: string): CandidateFields | undefined {
  const found = line.exec(candidate)?.groups;
  if (!found) return undefined;
  const { foundation, component, protocol, priority, address, port, type } = found as Record<string, string>;
  // Read apart from the cast above, since these two are undefined when the line has no raddr part.
  const { relatedAddress, relatedPort } = found;
  // The related address and port are added together or not at all, so without them the keys are
  // absent rather than undefined.
  return {
    candidate,
    foundation: foundation!,
    component: component!,
    protocol: protocol!,
    priority: Number(priority),
    address: address!,
    port: Number(port),
    type: type!,
    ...(relatedAddress && { relatedAddress, relatedPort: Number(relatedPort) }),
  };
}

type Place = Pick<NativeIceCandidate, 'candidate' | 'sdpMid' | 'sdpMLineIndex'>;

/** One way to reach this phone. */
export class NativeIceCandidate {
  readonly candidate: string;
  readonly sdpMid: string | null;
  readonly sdpMLineIndex: number | null;
  readonly address: string | null;
  readonly component: string | null;
  readonly foundation: string | null;
  readonly port: number | null;
  readonly priority: number | null;
  readonly protocol: string | null;
  readonly relatedAddress: string | null;
  readonly relatedPort: number | null;
  readonly tcpType = null;
  readonly type: string | null;
  readonly usernameFragment = null;

  constructor({ candidate, sdpMid, sdpMLineIndex }: Place, fields?: CandidateFields) {
    this.candidate = candidate;
    this.sdpMid = sdpMid;
    this.sdpMLineIndex = sdpMLineIndex;
    this.address = fields?.address ?? null;
    this.component = fields?.component ?? null;
    this.foundation = fields?.foundation ?? null;
    this.port = fields?.port ?? null;
    this.priority = fields?.priority ?? null;
    this.protocol = fields?.protocol ?? null;
    this.relatedAddress = fields?.relatedAddress ?? null;
    this.relatedPort = fields?.relatedPort ?? null;
    this.type = fields?.type ?? null;
  }

  /**
   * Leaves out the parsed fields, which can be read from the line again.
   */
  toJSON(): RTCIceCandidateInit {
    const { candidate, sdpMLineIndex, sdpMid, usernameFragment } = this;
    return { candidate, sdpMLineIndex, sdpMid, usernameFragment };
  }
}

/** Nothing stands for the end of the search. A line that we can't read, the far end may understand. */
export function toIceCandidate(found: CandidateEvent['candidate']): NativeIceCandidate | null {
  const { candidate = '', sdpMid = null, sdpMLineIndex = null } = found ?? {};
  // Compared with null because 0 is a valid index: { sdpMLineIndex: 0 } is a candidate, whereas a
  // line with neither value is not.
  if (sdpMid === null && sdpMLineIndex === null) return null;
  return new NativeIceCandidate({ candidate, sdpMid, sdpMLineIndex }, parseIceCandidateLine(candidate));
}
