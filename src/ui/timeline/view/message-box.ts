import { computed, effect, inject, type Signal, signal, untracked } from '@angular/core';
import { LoginService } from '../../../api/contract/login';
import { JidHelper } from '../../../foundation/contract/jids';
import { isReactionNotice, senderJid } from '../../chat/contract/chat-message';
import { emptyDraft } from '../../chat/contract/draft';
import type { Conversation } from '../../chat/contract/message-box';
import { createMessageBox } from '../../chat/shared/timeline';
import { AppRef } from '../../shell/contract/layout';
import { dataEventToSignal } from '../../shell/contract/signals';
import type { TimelineSettings } from '../contract/open';
import { ChatTimelineEntry } from '../entries/chat-entries';
import type { TimelineModel } from './timeline-model';

/** Puts the place to write below the timeline of a person or a room. */
export function addMessageBox(model: TimelineModel, recipient: Signal<string | undefined>): void {
  const app = inject<AppRef<TimelineSettings>>(AppRef);
  const user = dataEventToSignal(inject(LoginService).user);
  const jid = computed(() =>
    model.type() === 'OneOnOne' || model.type() === 'Room' ? model.filter().jid : undefined,
  );
  const canWrite = computed(() => !!jid() && !!user()?.userChatId);

  const conversation = computed<Conversation>(() => ({
    jid: jid() ?? '',
    groupChat: model.filter().groupChat,
    recipient: recipient(),
  }));
  const draft = signal(untracked(model.settings).draft ?? emptyDraft);
  effect(() => {
    const kept = draft();
    if (kept !== untracked(model.settings).draft) app.appSettings.update((it) => ({ ...it, draft: kept }));
  });

  const latestOwnChatMessage = () => {
    const groups = (untracked(model.result)?.values ?? []).flatMap((day) => day.groups);
    const isOwn = (entry: unknown): entry is ChatTimelineEntry =>
      entry instanceof ChatTimelineEntry &&
      !isReactionNotice(entry.content) &&
      JidHelper.bareJidEquals(senderJid(entry.content), untracked(user)?.userChatId);
    return groups.findLast(({ entries }) => entries.some(isOwn))?.entries.findLast(isOwn)?.content;
  };

  effect(() => {
    if (!canWrite() || !createMessageBox) return;
    untracked(() => app.setStickyBottom(createMessageBox?.({ conversation, draft, latestOwnChatMessage })));
  });
}
