import type { HistoryCall } from '#api/messages/call-history';
import { EventDispatcher } from '#foundation/contract/events';
import { createPdf, createSpeech } from '../files/samples';
import type { StoredFile } from '../files/store';

/** The calls of the past. Stored ones are never changed, only replaced. */
export class CallHistory {
  private readonly calls = new Map<number, HistoryCall>();
  private readonly changed = new EventDispatcher<number>();
  /** The id of the call that is new, different or gone. */
  readonly onChange = this.changed.expose();
  private lastId = 0;

  /** Also for what belongs to a call, such as a voice message. */
  newId(): number {
    return ++this.lastId;
  }

  all(): HistoryCall[] {
    return [...this.calls.values()];
  }

  get(id: number): HistoryCall | undefined {
    return this.calls.get(id);
  }

  put(call: HistoryCall): void {
    this.calls.set(call.id, call);
    this.changed.trigger(call.id);
  }

  remove(id: number): void {
    if (this.calls.delete(id)) this.changed.trigger(id);
  }

  /** What can be heard or read of a call, by the name of the parameter that asks for it. */
  fileOf(parameter: string, id: number): StoredFile | undefined {
    for (const { voiceBoxMessage, callRecording = [], faxMessage } of this.calls.values()) {
      const sound =
        parameter === 'voiceBoxMessageId'
          ? voiceBoxMessage?.id === id && voiceBoxMessage
          : parameter === 'callRecordingId' && callRecording.find((recording) => recording.id === id);
      if (sound) {
        const content = createSpeech(sound.durationMsec);
        return { id, name: `Nachricht ${id}.wav`, mimeType: 'audio/wav', content };
      }
      if (parameter === 'faxMessageId' && faxMessage?.id === id) {
        return { id, name: `Fax ${id}.pdf`, mimeType: 'application/pdf', content: createPdf(`Fax ${id}`) };
      }
    }
    return undefined;
  }
}
