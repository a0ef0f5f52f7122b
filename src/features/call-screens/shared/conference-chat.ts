import { Injectable, inject } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { JidHelper } from '#foundation/contract/jids';
import type { AreaType } from '#ui/frame/contract/view-port';

/** Those who talk in a conference also write to each other; the server knows where. */
@Injectable({ providedIn: 'root' })
export class ConferenceChat {
  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly timelines = inject(TimelineOpenService);
  /** By the ids of their calls. */
  private readonly opened = new Set<string>();

  /** False when there is nothing to write in. */
  async open({ callId, conferenceId = '' }: Call, area?: AreaType): Promise<boolean> {
    const domain = this.rooms.userDomain.value;
    if (!domain) return false;
    const room = this.roomOf(conferenceId);
    if (room) return !!(await this.timelines.openForRoom(room, area));
    const { resolvedJid: jid, groupChat } = await this.chat.resolveJid(`_call_${callId}_@${domain}`);
    if (!jid) return false;
    await (groupChat ? this.timelines.openForRoom(jid, area) : this.timelines.openForPersonJid(jid, area));
    return true;
  }

  /** Whoever has closed the chat of a conference does not want it back. */
  async openOnce(call: Call, running: readonly Call[]): Promise<void> {
    for (const id of this.opened) if (!running.some(({ callId }) => callId === id)) this.opened.delete(id);
    if (this.opened.has(call.callId)) return;
    this.opened.add(call.callId);
    await this.open(call, 'RightBar');
  }

  /** Where the conference is that of a chat room. */
  private roomOf(conferenceId: string): string | undefined {
    if (!JidHelper.isRoomConferenceNumber(conferenceId)) return undefined;
    const account = conferenceId.toLowerCase().replace('roomconference', '');
    return [...(this.rooms.roomPresences.value?.keys() ?? [])].find(
      (jid) => JidHelper.getAccount(jid) === account,
    );
  }
}
