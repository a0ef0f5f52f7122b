import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { NamesPipe } from '#features/chat/shared/names.pipe';
import { AvatarInfoService } from '#features/people/contract/avatar-info';
import { JidHelper } from '#foundation/contract/jids';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { TimelineEntryListInteractions } from '../contract/entry-view';
import type { TimelineEntryGroup } from '../contract/timeline';

/** Who has written, as well as it is known. */
@Component({
  selector: 'sender-name',
  imports: [NamesPipe, TranslatePipe],
  template: `
    <b>{{ isMe() ? ('inbox.me' | translate) : name() }}</b>
    @if (foreignAddress(); as address) { <span class="muted">&ngsp;{{ address }}</span> }
    @if (receiver(); as jid) { <span class="muted">&ngsp;→ {{ [jid] | names }}</span> }
  `,
})
export class SenderNameComponent {
  readonly group = input.required<TimelineEntryGroup>();

  private readonly list = inject(TimelineEntryListInteractions);
  private readonly avatars = inject(AvatarInfoService, { optional: true });
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly jid = computed(() => this.group().personPresence?.jid ?? this.group().jid);

  private readonly info = latestOf(() =>
    this.avatars?.observeAvatarInfo(this.group().personPresence?.personId, this.jid(), { timeoutMsecs: 0 }),
  );
  protected readonly isMe = computed(() => JidHelper.bareJidEquals(this.jid(), this.user()?.userChatId));
  protected readonly foreignAddress = computed(() => {
    const address = JidHelper.foreignAddress(this.group().personPresence?.jid, this.user()?.userChatId);
    return address === this.name() ? undefined : address;
  });
  /** Among messages to many, it is not plain whom the user has written to. */
  protected readonly receiver = computed(() =>
    this.list.ownTimeline() && this.isMe() ? this.group().targetPersonPresence?.jid : undefined,
  );
  protected readonly name = computed(
    () => this.info()?.displayName || this.group().displayText || JidHelper.getAccount(this.jid() ?? ''),
  );
}
