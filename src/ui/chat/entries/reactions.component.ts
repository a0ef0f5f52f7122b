import { Component, computed, inject, input } from '@angular/core';
import { JidHelper } from '../../../foundation/contract/jids';
import { TooltipDirective } from '../../widgets/tooltip';
import { type ChatMessageData, doneReaction } from '../contract/chat-message';
import { EntryActions } from './entry-actions';
import { NamesPipe } from './names.pipe';

/** Who reacted how to a message or to one of its files; a click joins them. */
@Component({
  selector: 'message-reactions',
  imports: [NamesPipe, TooltipDirective],
  template: `
    @if (shown().length) {
      <div class="reactions">
        @for (one of shown(); track one.reaction) {
          <button
            type="button"
            class="chip"
            [class.tone-neutral]="!one.own"
            [attr.aria-pressed]="one.own"
            [text-tooltip]="one.senders | names"
            (click)="actions.reactWith(message(), one.reaction, embedIndex())"
          >
            {{ one.reaction }} {{ one.count }}
          </button>
        }
      </div>
    }
  `,
})
export class ReactionsComponent {
  readonly message = input.required<ChatMessageData>();
  /** Of the file or link that is meant, if not the message itself. */
  readonly embedIndex = input<number>();

  protected readonly actions = inject(EntryActions);
  protected readonly shown = computed(() => {
    const { chatMessageReactions = [], todo } = this.message();
    return chatMessageReactions
      .filter(({ embedIndex }) => embedIndex === this.embedIndex())
      .filter(({ reaction }) => !todo || reaction !== doneReaction)
      .map(({ reaction = '', senders = [], senderCount }) => ({
        reaction,
        senders: senders as readonly string[],
        count: senderCount || senders.length,
        own: senders.some((jid) => JidHelper.bareJidEquals(jid, this.actions.ownJid)),
      }));
  });
}
