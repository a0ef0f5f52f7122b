import { Component, computed, inject } from '@angular/core';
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
    this.createEntry('#c1111111111', 26, true),
    this.createEntry('#c1111111112', 1, false),
  ];

  private createEntry(id: string, hoursAgo: number, incoming: boolean): CallTimelineEntry {
    const both = initializeParticipants(this.texts).slice(0, 2);
    const [source, target] = incoming ? both : both.toReversed();
    const startTime = Date.now() - hoursAgo * 3_600_000;
    const call = HistoryCall.of({
      startTime,
      openTime: startTime,
      endTime: startTime + 12_000,
      incoming,
      outgoing: !incoming,
      sourceParticipant: source,
      targetParticipants: [target!],
      callJournalEditAllowed: true,
      callDeleteAllowed: true,
    });
    return new CallTimelineEntry(id, new Date(startTime), call);
  }
}
