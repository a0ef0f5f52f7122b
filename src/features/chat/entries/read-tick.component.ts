import { Component, computed, inject, input } from '@angular/core';
import { TimelineEntryListInteractions } from '#features/timeline/contract/entry-view';
import { JidHelper } from '#foundation/contract/jids';
import { TranslatePipe } from '#ui/widgets/translate';
import { type ChatMessageData, hasBeenRead } from '../contract/chat-message';
import { EntryActions } from './entry-actions';

/** Says that the other person has seen the user's message. */
@Component({
  selector: 'read-tick',
  imports: [TranslatePipe],
  template: `
    @if (isRead()) {
      <i class="icon icon-s icon-check-all muted" role="img" [attr.aria-label]="'chat.read' | translate" [title]="'chat.read' | translate"></i>
    }
  `,
  styles: ':host { display: block; margin: 0.25rem 0 0 auto; } :host:empty { display: none; }',
})
export class ReadTickComponent {
  readonly message = input.required<ChatMessageData>();

  private readonly actions = inject(EntryActions);
  private readonly timeline = inject(TimelineEntryListInteractions);
  protected readonly isRead = computed(() => {
    const message = this.message();
    if (!this.actions.isOwnMessage(message) || this.actions.waitingFor(message)) return false;
    const readUntil = this.timeline.readUntil().get(JidHelper.getBareJidLowerCase(message.targetJid) ?? '');
    return hasBeenRead(message) || message.date <= (readUntil ?? 0);
  });
}
