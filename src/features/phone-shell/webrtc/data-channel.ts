/*
 * Gives page code the interface of an RTCDataChannel while the shell holds the real channel.
 * Outgoing data and the wish to close go through the connection to the bridge, and the shell's
 * events come back through processEvent, which updates readyState before it dispatches. Text
 * travels as it is, bytes as base64. Failures of the bridge surface as error events.
 */
import { IdGenerator } from '#foundation/contract/formats';
import type { ChannelData, ChannelEvent } from '../bridge/web-rtc-bridge';
import { fromBase64, toBase64 } from './base64';
import { addHandlerMembers, eventWith, webRtcBridge } from './native-object';
import type { NativePeerConnection } from './peer-connection';

/** Carries what the two sides of a call tell each other beside sound and pictures. */
export class NativeDataChannel extends EventTarget {
  /**
   * These are declared for the types alone and create no instance fields; addHandlerMembers below
   * is given the same five names.
   */
  declare onopen: RTCDataChannel['onopen'];
  declare onclose: RTCDataChannel['onclose'];
  declare onclosing: RTCDataChannel['onclosing'];
  declare onmessage: RTCDataChannel['onmessage'];
  declare onerror: RTCDataChannel['onerror'];
  binaryType: BinaryType = 'arraybuffer';
  readyState: RTCDataChannelState = 'connecting';
  readonly id: number | null;

  /**
   * The shell knows the channel by dataChannelId, a new UUID unless one is given. The id is just
   * the number from init, or null.
   */
  constructor(
    private readonly connection: NativePeerConnection,
    readonly label: string,
    init: RTCDataChannelInit = {},
    readonly dataChannelId: string = IdGenerator.createUuid(),
  ) {
    super();
    this.id = init.id ?? null;
  }

  /**
   * A channel made on a closed connection goes straight to closed, and listeners are told.
   */
  afterCreated(): void {
    if (this.connection.closed) this.changeState('closed', 'close');
  }

  send(data: string | ArrayBuffer | ArrayBufferView): void {
    if (this.readyState !== 'open') throw new DOMException('The channel is not open', 'InvalidStateError');
    this.call((id) => webRtcBridge().dataChannelSend(id, this.dataChannelId, toChannelData(data)));
  }

  close(): void {
    if (this.readyState === 'closing' || this.readyState === 'closed') return;
    // Blocks further sends at once. The state becomes closed when the shell reports "close", and a
    // second call to close does nothing.
    this.readyState = 'closing';
    this.call((id) => webRtcBridge().dataChannelClose(id, this.dataChannelId));
  }

  processEvent({ type, data }: ChannelEvent): void {
    if (type === 'open') this.changeState('open', type);
    else if (type === 'closing') this.changeState('closing', type);
    else if (type === 'close') this.changeState('closed', type);
    else if (type === 'message' && data) {
      const content = 'text' in data ? data.text : fromBase64(data.base64).buffer;
      this.dispatchEvent(eventWith('message', { data: content }));
    } else this.dispatchEvent(new Event(type));
  }

  private changeState(state: RTCDataChannelState, event: string): void {
    this.readyState = state;
    this.dispatchEvent(new Event(event));
  }

  private call(action: (connectionId: string) => Promise<void>): void {
    // Neither send nor close returns a promise, so a rejected call is reported as an event.
    this.connection.call(action).catch((error) => this.dispatchEvent(eventWith('error', { error })));
  }
}

function toChannelData(data: string | ArrayBuffer | ArrayBufferView): ChannelData {
  if (typeof data === 'string') return { text: data };
  // A view may cover just part of its buffer: 4 bytes at offset 8 of a buffer of 16 must send
  // those 4, not all 16.
  const bytes = ArrayBuffer.isView(data)
    ? new Uint8Array(data.buffer, data.byteOffset, data.byteLength)
    : new Uint8Array(data);
  return { base64: toBase64(bytes) };
}

addHandlerMembers(NativeDataChannel, 'open', 'close', 'closing', 'message', 'error');
