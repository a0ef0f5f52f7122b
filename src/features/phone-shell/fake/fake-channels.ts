import type { EventDispatcher } from '#foundation/contract/events';
import type { ChannelData, ChannelEvent } from '../bridge/web-rtc-bridge';
import { fromBase64, toBase64 } from '../webrtc/base64';

/** The data channels of the browser's connections. */
export class FakeChannels {
  private readonly channels = new Map<string, RTCDataChannel>();

  constructor(private readonly events: EventDispatcher<ChannelEvent>) {}

  enter(peerConnectionId: string, dataChannelId: string, channel: RTCDataChannel): void {
    this.channels.set(dataChannelId, channel);
    channel.binaryType = 'arraybuffer';
    const tell = (type: ChannelEvent['type'], data?: ChannelData) =>
      this.events.trigger({ peerConnectionId, dataChannelId, type, data });
    channel.onopen = () => tell('open');
    channel.onclose = () => tell('close');
    channel.onmessage = ({ data }) =>
      tell('message', typeof data === 'string' ? { text: data } : { base64: toBase64(new Uint8Array(data)) });
    if (channel.readyState === 'open') tell('open');
  }

  send = async (_: string, dataChannelId: string, data: ChannelData): Promise<void> => {
    const channel = this.channels.get(dataChannelId);
    if ('text' in data) channel?.send(data.text);
    else channel?.send(fromBase64(data.base64));
  };

  close = async (_: string, dataChannelId: string): Promise<void> => {
    this.channels.get(dataChannelId)?.close();
  };
}
