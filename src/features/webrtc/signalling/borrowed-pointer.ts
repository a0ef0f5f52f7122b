import type { DataChannelMessage } from '#api/channel/messages';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { PointerAction, RemoteControlGrant } from '../contract/webrtc';

/** Of somebody who shows his screen: the user may handle it from his consent until either of them ends it. */
export class BorrowedPointer {
  private asked?: RemoteControlGrant;
  private readonly current = new DataEventDispatcher<RemoteControlGrant | undefined>();
  readonly owner = this.current.expose();

  ask(owner: RemoteControlGrant): void {
    this.asked = owner;
  }

  giveBack(webrtcCallId: number, participant?: number): void {
    const isMeant = (owner: RemoteControlGrant | undefined) =>
      owner?.webrtcCallId === webrtcCallId && (participant ?? owner.participant) === owner.participant;
    if (isMeant(this.asked)) this.asked = undefined;
    if (isMeant(this.current.value)) this.current.trigger(undefined);
  }

  /** A consent that nobody has asked for changes nothing. */
  take(webrtcCallId: number, message: DataChannelMessage, sender: number): void {
    if (message.type !== 'GrantControl' && message.type !== 'RevokeControl') return;
    // Whoever ends his own control of somebody else is the controller.
    if (!message.controller) return;
    const participant = message.controllee || sender;
    if (message.type === 'RevokeControl') this.giveBack(webrtcCallId, participant);
    else if (this.asked?.webrtcCallId === webrtcCallId && this.asked.participant === participant) {
      this.current.trigger(this.asked);
    }
  }
}

export function pointerMessage(action: PointerAction): DataChannelMessage {
  if (typeof action === 'object') return { type: 'MoveMouseTo', controller: 0, ...action };
  return { type: action === 'down' ? 'MouseKeyDown' : 'MouseKeyUp', controller: 0 };
}
