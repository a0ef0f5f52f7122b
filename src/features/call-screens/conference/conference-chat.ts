import { effect, Injectable, inject } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { JidHelper } from '#foundation/contract/jids';
import type { AreaType } from '#ui/frame/contract/view-port';
import { CallPlaces } from '../places/call-places';

/** Those who talk in a conference also write to each other; the server knows where. */
@Injectable({ providedIn: 'root' })
export class ConferenceChat {
  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly places = inject(CallPlaces);
  /** The ids of the calls for which it has opened by itself. */
  private readonly opened = new Set<string>();

  constructor() {
    effect(() => {
      const calls = this.places.calls();
      const isOn = (id: string) =>
        calls.some(({ callId, conferenceId, status }) => callId === id && conferenceId && status === 'Open');
      for (const id of this.opened) if (!isOn(id)) this.opened.delete(id);
    });
  }

  /** False when there is nothing to write in. */
  async open(call: Call, area?: AreaType): Promise<boolean> {
    const chat = await this.find(call);
    // That of a room is of use without the conference, too.
    const ends = JidHelper.isRoomConferenceNumber(call.conferenceId) ? undefined : call.conferenceId;
    const opened = chat && (await this.show(chat, area, ends));
    opened?.focus();
    return !!chat;
  }

  /** Whoever has closed the chat of a conference does not want it back. */
  async openOnce(call: Call): Promise<void> {
    if (this.opened.has(call.callId)) return;
    this.opened.add(call.callId);
    const chat = await this.find(call);
    if (!chat || !this.opened.has(call.callId)) return;
    const { jid, isRoom } = chat;
    const open = isRoom
      ? this.timelines.getRoomTimelineForJid(jid)
      : this.timelines.getPersonTimelineForJid(jid);
    // There, it would cover the call.
    if (open?.area() !== 'Center') await this.show(chat, 'RightBar', call.conferenceId);
  }

  private show({ jid, isRoom }: Chat, area?: AreaType, conferenceId?: string) {
    const { timelines } = this;
    return isRoom
      ? timelines.openForRoom(jid, area, conferenceId)
      : timelines.openForPersonJid(jid, area, conferenceId);
  }

  private async find({ callId, conferenceId = '' }: Call): Promise<Chat | undefined> {
    const domain = this.rooms.userDomain.value;
    if (!domain) return undefined;
    const room = JidHelper.roomOfConference(conferenceId, this.rooms.roomPresences.value?.keys());
    if (room) return { jid: room, isRoom: true };
    const { resolvedJid: jid, groupChat } = await this.chat.resolveJid(`_call_${callId}_@${domain}`);
    return jid ? { jid, isRoom: groupChat } : undefined;
  }
}

interface Chat {
  readonly jid: string;
  readonly isRoom: boolean;
}
