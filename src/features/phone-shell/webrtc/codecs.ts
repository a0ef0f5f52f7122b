/*
 * Turns the codec lists of the shell into two shapes: short texts for the log, and the
 * RTCRtpCapabilities that page code expects. The log path parses each format line into parameters
 * first, while the other path hands that line on as it came.
 */
import type { CodecRecord, RtcCapabilities } from '../bridge/web-rtc-bridge';

export interface CodecDescription extends Omit<CodecRecord, 'sdpFmtpLine'> {
  readonly kind: string;
  readonly name: string;
  readonly parameters: ReadonlyMap<string, string>;
}

function toCodecDescription(codec: CodecRecord): CodecDescription {
  const { mimeType, clockRate, channels, payloadType, sdpFmtpLine = '' } = codec;
  const [kind = '', name = ''] = mimeType.split('/');
  // A piece counts when it has exactly one equals sign: "minptime=10; useinbandfec=1" gives two
  // pairs, "0-15" gives none. Should a key come twice, the Map keeps the later value.
  const pairs = sdpFmtpLine
    .split(';')
    .map((piece) => piece.split('='))
    .filter(({ length }) => length === 2)
    .map(([key = '', value = '']) => [key.trim(), value.trim()] as const);
  return { kind, name, parameters: new Map(pairs), channels, clockRate, mimeType, payloadType };
}

/** For the log: what the phone can send and receive. */
export function describeCapabilities(capabilities: RtcCapabilities): Readonly<Record<string, unknown>> {
  const codecs = (list: { readonly codecs: readonly CodecRecord[] }) =>
    list.codecs
      .map(toCodecDescription)
      .map(({ name, clockRate, parameters }) =>
        [name, clockRate, ...Array.from(parameters, (pair) => pair.join('='))].join(' '),
      );
  // The ending of the name decides which values are read as codec lists; other entries pass
  // unchanged. An opus codec becomes a text such as "opus 48000 minptime=10".
  return Object.fromEntries(
    Object.entries(capabilities).map(([name, value]) => [
      name,
      name.endsWith('Capabilities') ? codecs(value as never) : value,
    ]),
  );
}

export type KindCapabilities = Readonly<Record<'audio' | 'video', RTCRtpCapabilities>>;

/**
 * The payload type is left behind, and no header extensions are reported.
 */
export const toCapabilities = (list: { readonly codecs: readonly CodecRecord[] }): RTCRtpCapabilities => ({
  codecs: list.codecs.map(({ mimeType, clockRate, channels, sdpFmtpLine }) => ({
    mimeType,
    clockRate,
    channels,
    sdpFmtpLine,
  })),
  headerExtensions: [],
});

/** What a class answers when it is asked for its capabilities. */
export function capabilitiesOf(known: KindCapabilities | undefined, kind: string): RTCRtpCapabilities | null {
  // Another kind is an error of the caller, whereas null means that the capabilities are not known
  // yet.
  if (kind !== 'audio' && kind !== 'video') throw new Error(`unknown kind ${kind}`);
  return known?.[kind] ?? null;
}
