import { effect, Injectable, inject, untracked } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { ChatService } from '#features/chat/contract/chat';
import type { ChatDraft } from '#features/chat/contract/draft';
import { RoomService } from '#features/chat/contract/rooms';
import { type TimelineAppRef, TimelineOpenService } from '#features/timeline/contract/open';
import { JidHelper } from '#foundation/contract/jids';
import type { AreaType } from '#ui/frame/contract/view-port';
import { CallPlaces } from './call-places';

/** Those who talk in a conference also write to each other; the server knows where. */
@Injectable({ providedIn: 'root' })
export class ConferenceChat {
  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly places = inject(CallPlaces);
  /** What has opened by itself, by the ids of the calls; nothing where the user had it open before. */
  private readonly opened = new Map<string, TimelineAppRef | undefined>();

  constructor() {
    // The next talk is with others.
    effect(() => {
      const calls = this.places.calls();
      const isOver = (id: string) =>
        !calls.some(({ callId, conferenceId, status }) => callId === id && conferenceId && status === 'Open');
      for (const [id, chat] of [...this.opened].filter(([id]) => isOver(id))) {
        this.opened.delete(id);
        if (chat && !holdsWords(untracked(chat.appSettings).draft)) untracked(() => chat.closeByUser());
      }
    });
  }

  /** False when there is nothing to write in. */
  async open(call: Call, area?: AreaType): Promise<boolean> {
    const chat = await this.find(call);
    if (chat) await this.show(chat, area);
    return !!chat;
  }

  /** Whoever has closed the chat of a conference does not want it back. */
  async openOnce(call: Call): Promise<void> {
    if (this.opened.has(call.callId)) return;
    this.opened.set(call.callId, undefined);
    const chat = await this.find(call);
    if (!chat || !this.opened.has(call.callId)) return;
    const { timelines } = this;
    const isOpen = timelines.getRoomTimelineForJid(chat.jid) ?? timelines.getPersonTimelineForJid(chat.jid);
    const app = await this.show(chat, 'RightBar');
    if (isOpen) return;
    if (this.opened.has(call.callId)) this.opened.set(call.callId, app);
    else app?.closeByUser();
  }

  private show({ jid, isRoom }: Chat, area?: AreaType): Promise<TimelineAppRef | undefined> {
    return isRoom ? this.timelines.openForRoom(jid, area) : this.timelines.openForPersonJid(jid, area);
  }

  private async find({ callId, conferenceId = '' }: Call): Promise<Chat | undefined> {
    const domain = this.rooms.userDomain.value;
    if (!domain) return undefined;
    const room = this.roomOf(conferenceId);
    if (room) return { jid: room, isRoom: true };
    const { resolvedJid: jid, groupChat } = await this.chat.resolveJid(`_call_${callId}_@${domain}`);
    return jid ? { jid, isRoom: groupChat } : undefined;
  }

  /** Where the conference is that of a chat room. */
  private roomOf(conferenceId: string): string | undefined {
    if (!JidHelper.isRoomConferenceNumber(conferenceId)) return undefined;
    return [...(this.rooms.roomPresences.value?.keys() ?? [])].find(
      (jid) => JidHelper.getRoomConferenceNumber(jid) === conferenceId.toLowerCase(),
    );
  }
}

interface Chat {
  readonly jid: string;
  readonly isRoom: boolean;
}

const holdsWords = ({ editorInnerHTML, uploadedFiles = [] }: Partial<ChatDraft> = {}) =>
  !!editorInnerHTML || uploadedFiles.length > 0;
