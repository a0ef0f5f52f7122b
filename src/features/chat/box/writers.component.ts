import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { shownName } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
import { TranslateService } from '#foundation/contract/texts';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChatService } from '../contract/chat';
import type { Conversation } from '../contract/message-box';

/** Who is writing in a conversation at the moment. */
@Component({
  selector: 'chat-writers',
  imports: [TranslatePipe],
  host: { class: 'caption muted cut', role: 'status' },
  template: `@if (names(); as names) {{{ 'chat.isWriting' | translate: names }}}`,
})
export class WritersComponent {
  readonly conversation = input.required<Conversation>();

  private readonly texts = inject(TranslateService);
  /** In a room everybody has an address of their own behind that of the room. */
  private readonly writing = signal<ReadonlySet<string>>(new Set());

  constructor() {
    const stop = inject(ChatService).onTypingIndication.on(({ jid, typing }) =>
      this.writing.update((jids) => {
        const others = [...jids].filter((other) => other !== jid);
        return new Set(typing === 'Active' ? [...others, jid] : others);
      }),
    );
    inject(DestroyRef).onDestroy(stop);
  }

  protected readonly names = computed(() => {
    const { jid, groupChat, recipient = '' } = this.conversation();
    const here = [...this.writing()].filter((writer) => JidHelper.bareJidEquals(writer, jid));
    const names = here.map((writer) => (groupChat ? shownName(JidHelper.getRessource(writer)) : recipient));
    return new Intl.ListFormat(this.texts.getUsedLocale()).format(names.filter(Boolean));
  });
}
