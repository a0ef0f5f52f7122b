import { Component, computed, type ElementRef, inject, input, signal, viewChild } from '@angular/core';
import { ChatTimelineEntry } from '#features/timeline/contract/entries';
import { TimelineEntryListInteractions } from '#features/timeline/contract/entry-view';
import { DateHelper } from '#foundation/contract/dates';
import type { Remover } from '#foundation/contract/events';
import { TranslatePipe } from '#ui/widgets/translate';
import { senderJid } from '../contract/chat-message';
import { deletes } from '../contract/outbox';
import { EmojiText } from '../emoji/emoji-text';
import { PollComponent } from '../polls/poll.component';
import { EntryInUseDirective } from '../shared/entry-in-use';
import {
  beginningOf,
  firstParts,
  hasPreview,
  type MessagePart,
  parseTextContent,
  quoteOf,
} from '../shared/message-parts';
import { NamesPipe } from '../shared/names.pipe';
import { TaskBoxDirective } from '../shared/task-box';
import { EntryActions } from './entry-actions';
import { MessagePartComponent } from './message-part.component';
import { offerMessageSheet } from './message-sheet';
import { ReactionMenuComponent } from './reaction-menu.component';
import { ReadTickComponent } from './read-tick.component';
import { TimelineEntryControlsComponent } from './timeline-entry-controls.component';

/** It has one line. */
const quoteLength = 500;

/** A message in a timeline. */
@Component({
  selector: 'timeline-entry-chat',
  imports: [
    TimelineEntryControlsComponent,
    MessagePartComponent,
    NamesPipe,
    PollComponent,
    ReactionMenuComponent,
    ReadTickComponent,
    TaskBoxDirective,
    TranslatePipe,
  ],
  hostDirectives: [EntryInUseDirective],
  host: {
    role: 'article',
    // By keyboard, too, everything can be done with a message.
    '[attr.tabindex]': 'hasText() ? 0 : null',
    '[attr.aria-label]': 'label()',
    '[class.not-seen]': 'notSeen()',
  },
  templateUrl: './chat-entry.component.html',
  styleUrl: './chat-entry.component.css',
})
export class TimelineEntryChatComponent {
  readonly timelineEntry = input.required<ChatTimelineEntry>();

  protected readonly actions = inject(EntryActions);
  private readonly timeline = inject(TimelineEntryListInteractions);
  private readonly text = viewChild<ElementRef<HTMLElement>>('text');

  protected readonly active = inject(EntryInUseDirective).active;
  protected readonly message = computed(() => this.timelineEntry().content);
  protected readonly notSeen = computed(() =>
    this.timeline.unreadStableIds().has(this.message().stableId ?? ''),
  );
  protected readonly isText = (part: MessagePart): part is string => typeof part === 'string';
  protected readonly contentParts = computed(() => parseTextContent(this.message()));
  private readonly beginning = computed(() => firstParts(this.contentParts()));
  protected readonly showsAll = signal(false);
  protected readonly shownParts = computed(() => (this.showsAll() ? this.contentParts() : this.beginning()));
  protected readonly isCut = computed(() => this.shownParts() !== this.contentParts());
  /** Otherwise the message is the file below, where everything else stands, too. */
  protected readonly hasText = computed(() => this.contentParts().length > 0);
  /** The message itself, and whatever of it has no entry of its own. */
  protected readonly partsInText = computed(() => [
    undefined,
    ...(this.message().chatMessageEmbeds ?? []).flatMap((embed, index) => (hasPreview(embed) ? [] : index)),
  ]);
  protected readonly contentOnlyEmoji = computed(() =>
    this.shownParts().every((part) => typeof part === 'string' && EmojiText.onlyEmojis(part)),
  );
  private readonly names = new NamesPipe();
  /** Who has written it stands only above the first of several. */
  protected readonly label = computed(() => {
    const message = this.message();
    const said = beginningOf(quoteOf(message) || (message.text ?? ''), quoteLength);
    return `${this.names.transform([senderJid(message)])}, ${DateHelper.formatTime(new Date(message.date))}: ${said}`;
  });
  protected readonly replyText = computed(() => beginningOf(this.message().replyToText ?? '', quoteLength));
  protected readonly unsent = computed(() => this.actions.waitingFor(this.message()));
  protected readonly isDeletion = computed(() => {
    const waiting = this.unsent();
    return !!waiting && deletes(waiting.message);
  });
  /** What stands there for everybody else, as an edit has failed. */
  protected readonly elsewhere = computed(() => {
    const { updateFor } = this.unsent()?.message ?? {};
    return updateFor && !this.isDeletion() ? beginningOf(quoteOf(updateFor), quoteLength) : '';
  });
  protected readonly editedAt = computed(() => DateHelper.formatDateTime(this.message().lastEdit));
  protected readonly doneAt = computed(() => {
    const { resolvedAtTimestamp } = this.message().todo ?? {};
    return resolvedAtTimestamp ? DateHelper.formatDateTime(resolvedAtTimestamp) : '';
  });

  /** Only when all of the selection lies in this message. */
  protected readonly selectedText = (): string => {
    const selection = document.getSelection();
    const element = this.text()?.nativeElement;
    const isInside = (node: Node | null | undefined) => !!node && !!element?.contains(node);
    return isInside(selection?.anchorNode) && isInside(selection?.focusNode) ? String(selection) : '';
  };

  constructor() {
    offerMessageSheet(TimelineEntryChatComponent, () =>
      this.unsent() ? undefined : { entry: this.timelineEntry(), message: this.message() },
    );
  }

  private endHighlight: Remover | undefined;

  protected quoteEnter(on: boolean): void {
    this.endHighlight?.();
    const { replyToStableId } = this.message();
    this.endHighlight =
      on && replyToStableId
        ? this.timeline.highlightReferenceId(ChatTimelineEntry.referenceIdFromStableId(replyToStableId))
        : undefined;
  }

  protected scrollToQuote(): void {
    const { replyToStableId } = this.message();
    if (!replyToStableId) return;
    this.timeline.scrollToReferenceId(ChatTimelineEntry.referenceIdFromStableId(replyToStableId));
  }
}
