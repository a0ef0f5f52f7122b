const types: readonly unknown[] = ['offer', 'pranswer', 'answer', 'rollback'] satisfies readonly RTCSdpType[];

/** What both sides have agreed on, or one of them proposes. */
export class NativeSessionDescription {
  readonly type: RTCSdpType;
  readonly sdp: string;

  constructor({ type, sdp = '' }: RTCSessionDescriptionInit) {
    this.type = type;
    this.sdp = sdp;
  }

  toJSON(): RTCSessionDescriptionInit {
    return { type: this.type, sdp: this.sdp };
  }
}

/** Checks what the shell gives for one; nothing while it has none. */
export function toSessionDescription(
  record: { readonly type?: unknown; readonly sdp?: unknown } | null | undefined,
): NativeSessionDescription | null {
  const { type, sdp } = record ?? {};
  if (!type || !sdp) return null;
  if (typeof type !== 'string') throw new Error(`invalid RTCSessionDescription type, not a string ${type}`);
  if (typeof sdp !== 'string') throw new Error(`invalid RTCSessionDescription sdp, not a string ${sdp}`);
  if (!types.includes(type)) throw new Error(`invalid RTCSessionDescription type ${type}`);
  return new NativeSessionDescription({ type: type as RTCSdpType, sdp });
}

/** Older telephony in phones refuses descriptions with this line. */
export function withoutMixedExtensions(sdp: string): string {
  if (!sdp.includes('\na=extmap-allow-mixed')) return sdp;
  return sdp
    .split('\n')
    .filter((line) => line.trim() !== 'a=extmap-allow-mixed')
    .join('\n');
}
