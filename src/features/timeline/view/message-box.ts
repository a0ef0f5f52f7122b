import { computed, DestroyRef, effect, inject, type Signal, signal, untracked } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { ChatService } from '#features/chat/contract/chat';
import { type ChatMessageData, isReactionNotice, senderJid } from '#features/chat/contract/chat-message';
import { emptyDraft } from '#features/chat/contract/draft';
import type { Conversation } from '#features/chat/contract/message-box';
import { KeptDrafts } from '#features/chat/shared/kept-drafts';
import { injectMayWriteTo } from '#features/chat/shared/may-write';
import { isEditable } from '#features/chat/shared/message-parts';
import { createMessageBox } from '#features/chat/shared/timeline';
import { JidHelper } from '#foundation/contract/jids';
import { BrowserStorageService } from '#foundation/contract/storage';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { TimelineSettings } from '../contract/open';
import type { TimelineCacheResult } from '../contract/timeline';
import { ChatTimelineEntry } from '../entries/chat-entries';
import { entriesOf } from '../service/containers';
import type { TimelineModel } from './timeline-model';
import type { TimelinePartner } from './timeline-title';

/** As the timeline shows it; what stands nowhere among its neighbours is gone. */
export function findPresent(
  message: ChatMessageData,
  result: TimelineCacheResult | undefined,
): ChatMessageData | undefined {
  const shown = entriesOf(result?.values ?? []).flatMap((entry) =>
    entry instanceof ChatTimelineEntry ? entry.content : [],
  );
  const { stableId, senderId } = message;
  // The server gives what was still on its way another name.
  const found = shown.find((one) => one.stableId === stableId || (!!senderId && one.senderId === senderId));
  const source = result?.sources.get('chat');
  const isKnown = !!source && !source.failed && !source.loading && !source.waitingForFirstServerResponse;
  const reachesBack = shown.some(({ date }) => date < message.date);
  return found || (isKnown && reachesBack) ? found : message;
}

/** Puts the place to write below the timeline of a person or a room; tells whether the user may. */
export function addMessageBox(
  model: TimelineModel,
  name: TimelinePartner['name'],
  chatRoomLeft: Signal<boolean>,
  sent: () => void,
): Signal<boolean> {
  const app = inject<AppRef<TimelineSettings>>(AppRef);
  const user = dataEventToSignal(inject(LoginService).user);
  const jid = computed(() =>
    model.type() === 'OneOnOne' || model.type() === 'Room' ? model.filter().jid : undefined,
  );
  const canWrite = computed(() => !!jid() && model.mayChat());
  const mayWriteTo = injectMayWriteTo();

  const conversation = computed<Conversation>(() => ({
    jid: jid() ?? '',
    groupChat: model.filter().groupChat,
    recipient: name(),
    readOnly: chatRoomLeft() || !mayWriteTo(jid()),
  }));
  const kept = new KeptDrafts(inject(BrowserStorageService));
  const draft = signal(kept.goOnWith(untracked(model.settings).draft, untracked(jid)) ?? emptyDraft);
  effect(() => {
    const now = draft();
    if (now === untracked(model.settings).draft) return;
    const keeps = kept.keep(now, untracked(jid));
    app.appSettings.update((settings) => ({ ...settings, draft: keeps }));
  });
  // Whoever closes the tab right after they have sent something leaves no time for the effect.
  inject(DestroyRef).onDestroy(() => kept.keep(untracked(draft), untracked(jid)));

  const findLatest = (fits: (message: ChatMessageData) => boolean) => {
    const groups = (untracked(model.result)?.values ?? []).flatMap((day) => day.groups);
    const isWanted = (entry: unknown): entry is ChatTimelineEntry =>
      entry instanceof ChatTimelineEntry && !isReactionNotice(entry.content) && fits(entry.content);
    return groups.findLast(({ entries }) => entries.some(isWanted))?.entries.findLast(isWanted)?.content;
  };
  const latestChatMessage = () => findLatest(() => true);
  const latestOwnChatMessage = () =>
    findLatest(
      (message) =>
        JidHelper.bareJidEquals(senderJid(message), untracked(user)?.userChatId) && isEditable(message),
    );
  const deleted = dataEventToSignal(inject(ChatService).deletedMessages);
  /** What is missing among found messages or tasks may still be there. The filter counts that brought the result. */
  const showsAll = computed(() => {
    model.result();
    const { chatMessages, searchTerm } = untracked(model.filter);
    return chatMessages && !searchTerm;
  });
  const presentOf = (message: ChatMessageData) => {
    if (deleted()?.has(message.stableId ?? '')) return undefined;
    return findPresent(message, model.result()) ?? (showsAll() ? undefined : message);
  };

  const info = { conversation, draft, latestOwnChatMessage, latestChatMessage, presentOf, sent };
  const showBox = () => app.setStickyBottom(canWrite() ? createMessageBox(info) : undefined);
  effect(() => {
    canWrite();
    untracked(showBox);
  });
  effect((onCleanup) => {
    const conversation = jid();
    if (!conversation) return;
    const stop = kept.onSentElsewhere(conversation, () => {
      if (app.closeProhibited()) return;
      draft.set(emptyDraft);
      showBox();
    });
    onCleanup(stop);
  });
  return computed(() => canWrite() && !conversation().readOnly);
}
