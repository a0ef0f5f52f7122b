import { computed, Directive, ElementRef, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { JidHelper } from '#foundation/contract/jids';
import { RightsService } from '#ui/frame/contract/rights';
import { injectRequest } from '#ui/frame/shared/request';
import { ChatService } from '../contract/chat';
import { type ChatMessageData, doneReaction } from '../contract/chat-message';

/** The box that ticks a task off, and shows what the server knows of it. */
@Directive({
  selector: 'input[taskOf]',
  host: {
    type: 'checkbox',
    '[checked]': 'done()',
    '[disabled]': '!mayWrite || doneByOther() || request.running()',
    '(change)': 'toggle()',
  },
})
export class TaskBoxDirective {
  readonly taskOf = input.required<ChatMessageData>();

  private readonly box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly chat = inject(ChatService);
  private readonly ownJid = inject(LoginService).user.value?.userChatId;
  protected readonly mayWrite = inject(RightsService).hasRight('XmppSend');
  protected readonly request = injectRequest();
  protected readonly done = computed(() => !!this.taskOf().todo?.resolvedAtTimestamp);
  /** Only they can take that back. */
  protected readonly doneByOther = computed(() => {
    const { resolvedByJid } = this.taskOf().todo ?? {};
    return !!resolvedByJid && !JidHelper.bareJidEquals(resolvedByJid, this.ownJid);
  });

  protected async toggle(): Promise<void> {
    const [message, reaction] = [this.taskOf(), doneReaction];
    await this.request.run(() => this.chat.updateAndSendMessageReactions({ message, reaction }));
    this.box.checked = this.done();
  }
}
