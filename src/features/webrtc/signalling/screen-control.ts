import type { DataChannelMessage } from '#api/channel/messages';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { RemoteControlService } from '#host/contract/remote-control';
import type { RemoteControlGrant } from '../contract/webrtc';

type Pointer = Pick<
  RemoteControlService,
  'remoteControlSupported' | 'grant' | 'revoke' | 'moveToRelative' | 'mouseDown' | 'mouseUp'
>;

const log = getLogger('ScreenControl');

/** Lets one participant handle the user's pointer, from the user's consent until it is taken back or the call ends. */
export class ScreenControl {
  private readonly current = new DataEventDispatcher<RemoteControlGrant | undefined>();
  readonly grant = this.current.expose();

  /** Browsers have no pointer to offer. */
  constructor(private readonly pointer?: Pointer) {}

  get possible(): boolean {
    return this.pointer?.remoteControlSupported.value === 'Supported';
  }

  async allow(grant: RemoteControlGrant): Promise<boolean> {
    if (!grant.participant || !this.possible) return false;
    await this.pointer?.grant();
    this.current.trigger(grant);
    return true;
  }

  /** Of one participant, or of whoever has it in this call. */
  withdraw(webrtcCallId: number, participant?: number): void {
    const { value: grant } = this.current;
    if (grant?.webrtcCallId !== webrtcCallId) return;
    if (participant !== undefined && participant !== grant.participant) return;
    this.current.trigger(undefined);
    this.pointer?.revoke().catch((error) => log.reason('The pointer is still given away', error)());
  }

  /** Whoever has no grant is not heard. */
  take(webrtcCallId: number, message: DataChannelMessage, sender: number): void {
    const { value: grant } = this.current;
    if (!grant || !this.pointer || !('controller' in message)) return;
    const participant = message.controller || sender;
    if (grant.webrtcCallId !== webrtcCallId || grant.participant !== participant) return;
    if (message.type === 'RevokeControl') this.withdraw(webrtcCallId, participant);
    else
      this.handle(message)?.catch((error) => log.reason('Remote control', error, { logErrorAsWarn: true })());
  }

  private handle(message: DataChannelMessage): Promise<void> | undefined {
    if (message.type === 'MoveMouseTo') return this.pointer?.moveToRelative(message.x, message.y);
    if (message.type === 'MouseKeyDown') return this.pointer?.mouseDown();
    return message.type === 'MouseKeyUp' ? this.pointer?.mouseUp() : undefined;
  }
}
