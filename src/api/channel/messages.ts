/**
 * What the participants of a call tell each other beside the sound: a header with type and length, then the parts in the
 * order given here. A participant always calls itself 0.
 */
import {
  byte,
  concatenate,
  decodeNumber,
  encodeNumber,
  flag,
  fraction,
  level,
  long,
  type Part,
  repeated,
  take,
  text,
  type ValueOf,
} from './parts';

/** By number, from 1. */
export const messageTypes = [
  'Generic',
  'Volume',
  'RaiseHand',
  'LowerHand',
  'Muted',
  'Unmute',
  'Hold',
  'Unhold',
  'RequestVideoStop',
  'RequestVideoStart',
  'RequestVideoQuality',
  'RequestControl',
  'GrantControl',
  'RevokeControl',
  'MoveMouseTo',
  'KeyDown',
  'KeyUp',
  'MouseKeyDown',
  'MouseKeyUp',
  'ServerMuted',
  'ServerUnmuted',
  'ServerDeafened',
  'ServerDeafenedUnenforced',
  'OfferRemoteControl',
  'WithdrawRemoteControlOffer',
  'StartCameraStream',
  'EndCameraStream',
  'StartScreenStream',
  'EndScreenStream',
  'SetParticipantLocalVolume',
  'ResetStatus',
  'EmotionDisplay',
  'RttMessage',
  'Capabilities',
  'ConnectionQualityInfo',
] as const;

export type DataChannelMessageType = (typeof messageTypes)[number];

export interface Layout {
  readonly types: readonly DataChannelMessageType[];
  readonly parts: Readonly<Record<string, Part<unknown>>>;
}

const layout = <
  const Types extends readonly DataChannelMessageType[],
  const Parts extends Readonly<Record<string, Part<unknown>>>,
>(
  types: Types,
  parts: Parts,
) => ({ types, parts });

/** A length, and a name of so many bytes. */
const capabilities = repeated(
  'Wrong length for message DatachannelCapabilityMessage',
  (reader) => {
    const name = take(reader, 1 + (reader.bytes[reader.at] ?? 0));
    return name && new TextDecoder().decode(name.subarray(1));
  },
  (name: string) => {
    const bytes = new TextEncoder().encode(name);
    return concatenate([encodeNumber(bytes.length, 1), bytes]);
  },
  ({ bytes }) => bytes.length,
);

export interface ParticipantQuality {
  readonly sourceId: number;
  readonly status: number;
  readonly quality: number;
}

const qualities = repeated<ParticipantQuality>(
  'Message malformed',
  (reader) => {
    const bytes = take(reader, 10);
    return bytes && { sourceId: decodeNumber(bytes, 0, 8), status: bytes[8]!, quality: bytes[9]! };
  },
  ({ sourceId, status, quality }) => concatenate([encodeNumber(sourceId, 8), Uint8Array.of(status, quality)]),
);

const control = { controller: long, controllee: long };

/** By the names that log lines have always used. */
export const layouts = {
  VolumeDataMessage: layout(['Volume'], { volume: level, participant: long }),
  AttentionDataMessage: layout(['RaiseHand', 'LowerHand'], { participant: long }),
  MuteDataMessage: layout(['Muted', 'Unmute'], { participant: long }),
  ServerMuteDataMessage: layout(['ServerMuted', 'ServerUnmuted'], { participant: long }),
  HoldDataMessage: layout(['Hold', 'Unhold'], { participant: long }),
  VideoStopDataMessage: layout(['RequestVideoStop'], { videoType: byte, participant: long }),
  RequestControlDataMessage: layout(['RequestControl'], control),
  GrantControlDataMessage: layout(['GrantControl'], control),
  RevokeControlDataMessage: layout(['RevokeControl'], control),
  MoveMouseToDataMessage: layout(['MoveMouseTo'], { controller: long, x: fraction, y: fraction }),
  KeyDownDataMessage: layout(['KeyDown'], { controller: long }),
  MouseKeyDataMessage: layout(['MouseKeyDown', 'MouseKeyUp'], { controller: long }),
  ParticipantVolumeDataMessage: layout(['SetParticipantLocalVolume'], { participant: long, volume: byte }),
  EmotionDisplayDataChannelMessage: layout(['EmotionDisplay'], { sender: long, emotion: byte }),
  RttMessageDataChannelMessage: layout(['RttMessage'], {
    sender: long,
    messageId: long,
    timestamp: long,
    finished: flag,
    text,
  }),
  DatachannelCapabilityMessage: layout(['Capabilities'], {
    sender: long,
    requestCapabilityReply: flag,
    capabilities,
  }),
  ConnectionQualityInfoDataMessage: layout(['ConnectionQualityInfo'], { ownQuality: byte, qualities }),
};

type MessageOf<L extends Layout> = L extends Layout
  ? { readonly type: L['types'][number] } & { readonly [Name in keyof L['parts']]: ValueOf<L['parts'][Name]> }
  : never;

export type StatusMessage = MessageOf<(typeof layouts)[keyof typeof layouts]>;

/** Says everything about a participant anew. */
export interface ResetStatusMessage {
  readonly type: 'ResetStatus';
  readonly sourceId: number;
  readonly updates: readonly StatusMessage[];
}

export type DataChannelMessage = StatusMessage | ResetStatusMessage;
