import { Component, computed, inject } from '@angular/core';
import { CallParticipant } from '#api/messages/active-calls';
import { HistoryCall } from '#api/messages/call-history';
import { ChatMessage } from '#api/messages/chat-messages';
import { CallTimelineEntry, ChatTimelineEntry } from '#features/timeline/contract/entries';
import { SampleHistoryComponent } from '#features/timeline/shared/sample-history.component';
import { TranslateService } from '#foundation/contract/texts';
import { ExampleComponent } from './example';
import { initializeParticipants } from './sample-calls';

/** An answer to an earlier message. */
@Component({
  selector: 'chat-reply-dummy',
  imports: [SampleHistoryComponent],
  template: '<sample-history [entries]="entries()" [name]="person" />',
})
export class ChatReplyDummyComponent extends ExampleComponent {
  private readonly texts = inject(TranslateService);
  protected readonly person = this.texts.getTranslation('tour.person.name');
  protected readonly entries = computed(() => {
    const message = ChatMessage.of({
      stableId: 'dcr#1',
      date: Date.now(),
      replyToText: this.texts.getTranslation('tour.person.statusMessage'),
      text: this.texts.getTranslation('tour.chatMessage'),
    });
    return [new ChatTimelineEntry('dummyChatReply', new Date(message.date), message)];
  });
}

/** Two calls with the same person, one in each direction. */
@Component({
  selector: 'call-history-dummy',
  imports: [SampleHistoryComponent],
  template: '<sample-history [entries]="entries" [name]="person" />',
})
export class CallHistoryDummyComponent extends ExampleComponent {
  private readonly texts = inject(TranslateService);
  protected readonly person = this.texts.getTranslation('tour.person.name');
  protected readonly entries = [
    this.createEntry('#c1111111111', new Date(2019, 1, 16, 12, 14), 72_000, true),
    this.createEntry('#c1111111112', new Date(2019, 1, 17, 12, 19), 48_000, false),
  ];

  private createEntry(id: string, date: Date, agoMsecs: number, incoming: boolean): CallTimelineEntry {
    const [second, first] = initializeParticipants(this.texts);
    const startTime = Date.now() - agoMsecs;
    const call = HistoryCall.of({
      startTime,
      openTime: startTime,
      endTime: startTime + 12_000,
      incoming,
      outgoing: !incoming,
      sourceParticipant: CallParticipant.of(second!),
      targetParticipants: [CallParticipant.of(first!)],
      callJournalEditAllowed: true,
      callDeleteAllowed: true,
    });
    return new CallTimelineEntry(id, date, call);
  }
}
