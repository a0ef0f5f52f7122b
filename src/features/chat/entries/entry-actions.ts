import { Injectable, inject, signal } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { ChatTimelineEntry } from '#features/timeline/contract/entries';
import { TimelineEntryListInteractions } from '#features/timeline/contract/entry-view';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { DialogService } from '#ui/widgets/dialog';
import type { OutgoingMessage } from '../contract/chat';
import { type ChatMessageData, doneReaction, getTimelineJid, senderJid } from '../contract/chat-message';
import type { MessageBox } from '../contract/message-box';
import { startNewChatApp } from '../contract/new-chat';
import { besideMessage, ChatOutbox } from '../contract/outbox';
import { EmojiPreferences } from '../emoji/emoji-preferences';
import { createPollApp } from '../polls/create-poll-app';
import { taskPrefix } from '../service/special-text';
import type { EntryOption } from '../shared/entry-action-overlay';
import { injectMayWrite } from '../shared/may-write';
import { messageBoxOf } from '../shared/message-boxes';
import { isEditable, quoteOf, shortQuoteOf, wordsOf } from '../shared/message-parts';
import { getReactionsForMessage } from '../shared/reaction-suggestions';
import { react } from '../shared/reactions';
import { type MessageAction, optionsFor } from './message-options';

const log = getLogger('ChatEntry');

const entryOf = (message: ChatMessageData) =>
  new ChatTimelineEntry(
    ChatTimelineEntry.referenceIdFromStableId(message.stableId ?? ''),
    new Date(message.date),
    message,
  );

interface ActionDetails {
  readonly selectedText?: string | undefined;
  readonly embedIndex?: number | undefined;
  readonly part?: string | undefined;
}

/** What the user can do with the messages of a timeline, which provides it for all of them. */
@Injectable()
export class EntryActions {
  private readonly app = inject(AppRef);
  private readonly timeline = inject(TimelineEntryListInteractions);
  private readonly opening = inject(TimelineOpenService);
  readonly outbox = inject(ChatOutbox);
  readonly waiting = dataEventToSignal(this.outbox.waiting, { initialValue: [] });
  private readonly features = inject(AccessCheckerService);
  private readonly login = inject(LoginService);
  private readonly emojis = inject(EmojiPreferences);
  private readonly usedReactions = dataEventToSignal(this.emojis.topReactions);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly notifications = inject(NotificationService);

  /** Answers that were chosen and not sent yet, by the poll's stable id; polls scroll away and come back. */
  readonly begunVotes = signal<ReadonlyMap<string, ReadonlySet<number>>>(new Map());

  readonly mayWrite = injectMayWrite();

  get ownJid(): string | undefined {
    return this.login.user.value?.userChatId;
  }

  isOwnMessage(message: ChatMessageData): boolean {
    return JidHelper.bareJidEquals(senderJid(message), this.ownJid);
  }

  /** What of the message is still on its way: all of it, an edit, or that it is to go. */
  waitingFor({ stableId }: ChatMessageData) {
    return this.waiting().find(
      ({ id, message }) => id === stableId || (stableId && message.updateFor?.stableId === stableId),
    );
  }

  optionsFor(message: ChatMessageData, part?: string): readonly EntryOption<MessageAction>[] {
    return optionsFor(message, {
      mayWrite: this.mayWrite(message),
      own: this.isOwnMessage(message),
      editable: isEditable(message),
      isPart: !!part,
      hasTasks: this.features.isEnabled('chatTodoItems'),
      mayDeleteForAll: this.isOwnMessage(message) || this.timeline.chatRoomDeleteAllowed(),
      flagged: this.timeline.flagged().has(entryOf(message).referenceId),
    });
  }

  suggestReactions(
    { chatMessageReactions: given, todo }: ChatMessageData,
    maxCount: number,
  ): readonly string[] {
    const favourites = this.emojis.top(this.usedReactions() ?? {});
    return getReactionsForMessage(maxCount, { given, favourites, isTask: !!todo, ownJid: this.ownJid });
  }

  async run(action: MessageAction, message: ChatMessageData, details?: ActionDetails): Promise<void> {
    try {
      await this.perform(action, message, details);
    } catch (error) {
      const failed = action === 'copy' ? { key: 'app.clipboard.copy.failed' } : undefined;
      this.notifications.publishError(error, failed);
    }
  }

  /** An answer quotes the whole message, unless the user has selected a part of it. */
  private async perform(
    action: MessageAction,
    message: ChatMessageData,
    { selectedText = '', embedIndex = -1, part = '' }: ActionDetails = {},
  ): Promise<void> {
    switch (action) {
      case 'reply':
        (await this.boxFor(message))?.setReplyTo(message, selectedText || quoteOf(message));
        break;
      case 'edit':
        (await this.boxFor(message))?.setUpdateFor(message);
        break;
      case 'copy':
        await navigator.clipboard.writeText(
          message.chatMessageEmbeds?.[embedIndex]?.url || wordsOf(message) || (message.text ?? ''),
        );
        break;
      case 'askAgain':
        this.askAgain(message);
        break;
      case 'forward':
        this.forward(message);
        break;
      case 'makeTask':
        // It follows in the same conversation, as nobody can change what others wrote.
        await this.send(message, { text: taskPrefix + (message.text ?? '') });
        break;
      case 'flag':
        this.timeline.toggleFlag(entryOf(message).referenceId);
        break;
      case 'select':
        this.timeline.startMultiDelete(entryOf(message));
        break;
      case 'removePart':
        // The message goes when nothing else is in it.
        if (
          await this.isSure('timeline.chat.remove-embed', 'timeline.controls.chat.remove-embed.confirm', part)
        )
          await this.send(message, {
            text: (message.text ?? '').replace(part, '').trim(),
            updateFor: message,
          });
        break;
      default: {
        const key = `timeline.chat.delete.${action === 'deleteForAll' ? 'forAll' : 'forMe'}`;
        if (await this.isSure(key, `${key}.desc`, shortQuoteOf(message)))
          await this.send(message, { text: '', updateFor: message, onlyForMe: action === 'deleteForMe' });
      }
    }
  }

  /** The own timeline has no box of its own, so the conversation itself opens. */
  private async boxFor(message: ChatMessageData): Promise<MessageBox | undefined> {
    if (!this.timeline.ownTimeline()) return messageBoxOf(this.app);
    const { jid } = getTimelineJid(message, this.ownJid);
    if (!jid) return undefined;
    const opened = await (message.groupChat
      ? this.opening.openForRoom(jid)
      : this.opening.openForPersonJid(jid));
    return opened && messageBoxOf(opened);
  }

  async reactWith(message: ChatMessageData, reaction: string, embedIndex?: number): Promise<void> {
    try {
      const added = await react(this.outbox, message, this.ownJid, { reaction, embedIndex });
      // Who ticks off many tasks does not want to react to everything with a tick.
      if (added && reaction !== doneReaction) await this.emojis.rememberReaction(reaction);
    } catch (error) {
      log.reason(`React with emoji ${reaction}`, error)();
      this.notifications.publishError(error);
    }
  }

  /** Begins a new poll with the same words. */
  private askAgain(message: ChatMessageData): void {
    const { text: question, groupChat, vote } = message;
    const { jid: targetJid = '' } = getTimelineJid(message, this.ownJid);
    const answers = vote?.options?.map(({ text = '' }) => text);
    const settings = { targetJid, groupChat, question, answers, allowMultipleAnswers: vote?.multiselect };
    void this.app.openAssociatePopup(undefined, 'poll', createPollApp, settings);
  }

  /** Lets the user choose who else gets the message. */
  private forward({ text = '' }: ChatMessageData): void {
    void this.app.openAssociatePopup(undefined, 'forward', startNewChatApp, { forwardedText: text });
  }

  /** Into the conversation of the message, also when the line is only back later. */
  private async send(
    message: ChatMessageData,
    outgoing: Pick<OutgoingMessage, 'text' | 'updateFor' | 'onlyForMe'>,
  ): Promise<void> {
    const complete = besideMessage(message, this.ownJid, outgoing);
    if (complete) await this.outbox.add(complete);
  }

  private isSure(title: string, text: string, about: string): Promise<boolean> {
    const say = (key: string) => this.texts.getTranslation(key);
    return this.dialogs.ask({
      title: say(title),
      about,
      text: say(text),
      confirm: say('generic.delete'),
      cancel: say('generic.cancel'),
      tone: 'danger',
    });
  }
}
