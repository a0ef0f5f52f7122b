import { inject, type Type } from '@angular/core';
import type { TimelineEntry } from '#features/timeline/contract/entries';
import type { ChatMessageData } from '../contract/chat-message';
import { offerEntrySheet } from '../shared/entry-action-overlay';
import { EntryActions } from './entry-actions';
import type { MessageAction } from './message-options';

interface Touched {
  readonly entry: TimelineEntry;
  readonly message: ChatMessageData;
  /** The file that is meant, if not the message itself. */
  readonly embedIndex?: number;
  /** What can be taken out of the message. */
  readonly part?: string;
}

const maxSuggested = 5;

/** Brings what can be done with a message within reach of a finger; nothing is touched while it is on its way. */
export function offerMessageSheet(view: Type<unknown>, touched: () => Touched | undefined): void {
  const actions = inject(EntryActions);
  offerEntrySheet<MessageAction>(
    () => {
      const { entry, message, part } = touched() ?? {};
      if (!entry || !message) return undefined;
      const reactions = actions.mayWrite(message)
        ? actions.suggestReactions(message, maxSuggested)
        : undefined;
      return { entry, view, options: actions.optionsFor(message, part), reactions };
    },
    (choice) => {
      const { message, embedIndex, part } = touched() ?? {};
      if (!message) return;
      if ('action' in choice) void actions.run(choice.action, message, { embedIndex, part });
      else void actions.reactWith(message, choice.reaction, embedIndex);
    },
  );
}
