import { computed, Directive, ElementRef, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { JidHelper } from '#foundation/contract/jids';
import { injectRequest } from '#ui/frame/shared/request';
import { type ChatMessageData, doneReaction } from '../contract/chat-message';
import { ChatOutbox } from '../contract/outbox';
import { injectMayWrite } from './may-write';
import { react } from './reactions';

/** The box that ticks a task off, and shows how it stands. */
@Directive({
  selector: 'input[taskOf]',
  host: {
    type: 'checkbox',
    '[checked]': 'done()',
    '[disabled]': '!mayWrite(taskOf()) || doneByOther() || request.running()',
    '(change)': 'toggle()',
  },
})
export class TaskBoxDirective {
  readonly taskOf = input.required<ChatMessageData>();

  private readonly box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly outbox = inject(ChatOutbox);
  private readonly ownJid = inject(LoginService).user.value?.userChatId;
  protected readonly mayWrite = injectMayWrite();
  protected readonly request = injectRequest();
  protected readonly done = computed(() => !!this.taskOf().todo?.resolvedAtTimestamp);
  /** Only they can take that back. */
  protected readonly doneByOther = computed(() => {
    const { resolvedByJid } = this.taskOf().todo ?? {};
    return !!resolvedByJid && !JidHelper.bareJidEquals(resolvedByJid, this.ownJid);
  });

  protected async toggle(): Promise<void> {
    const change = { reaction: doneReaction, given: !this.done() };
    await this.request.run(() => react(this.outbox, this.taskOf(), this.ownJid, change));
    this.box.checked = this.done();
  }
}
