import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import type { ConnectedPosition } from '@angular/cdk/overlay';
import { Component, computed, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { senderJid } from '#features/chat/contract/chat-message';
import { shortQuoteOf } from '#features/chat/shared/message-parts';
import { JidHelper } from '#foundation/contract/jids';
import { TranslateService } from '#foundation/contract/texts';
import { TranslatePipe } from '#ui/widgets/translate';
import { TimelineEntryListInteractions } from '../contract/entry-view';
import { CallHistoryActions } from '../entry-views/call-entry-actions';
import { countText } from './contents.pipe';
import { Deletion } from './deletion';

const above: readonly ConnectedPosition[] = [
  { originX: 'end', originY: 'top', overlayX: 'end', overlayY: 'bottom', offsetY: -4 },
];

/** More would push the choice out of the window. */
const mostQuoted = 4;

/** Says what is about to be deleted, and asks for whom. */
@Component({
  selector: 'timeline-delete-bar',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, TranslatePipe],
  host: { class: 'line', role: 'toolbar' },
  template: `
    <span class="grow" role="status">{{ chosen() }}</span>
    <button type="button" class="btn" (click)="deletion.cancel()">{{ 'generic.cancel' | translate }}</button>
    <button
      type="button"
      class="btn btn-solid tone-danger"
      [disabled]="!canDelete()"
      [cdkMenuTriggerFor]="sure"
      [cdkMenuPosition]="above"
    >
      {{ 'timeline.delete.ask' | translate }}
    </button>
    <ng-template #sure>
      <div class="popup menu" cdkMenu>
        <p class="muted note">{{ chosen() }}</p>
        @for (entry of quoted(); track $index) { <p class="quote note">{{ entry }}</p> }
        @if (notQuoted(); as count) { <p class="muted note">{{ 'timeline.delete.more' | translate: count }}</p> }
        @if (deletion.messages().length) {
          <button type="button" class="menu-item tone-danger" cdkMenuItem (cdkMenuItemTriggered)="deletion.delete(isForAll)">
            <i class="icon icon-delete" aria-hidden="true"></i>{{ 'timeline.chat.delete.message.forAll.confirm' | translate }}
          </button>
        }
        <button type="button" class="menu-item tone-danger" cdkMenuItem (cdkMenuItemTriggered)="deletion.delete()">
          <i class="icon icon-delete" aria-hidden="true"></i>{{ 'timeline.chat.delete.message.forMe.confirm' | translate }}
        </button>
        @if (staysWithOthers()) {
          <p class="caption muted note">{{ 'timeline.delete.staysWithOthers' | translate }}</p>
        }
      </div>
    </ng-template>
  `,
  styles: `
    :host {
      flex-wrap: wrap;
      padding: var(--space-2) var(--space-3);
      border-radius: var(--radius-m);
      background: var(--surface-raised);
      box-shadow: var(--shadow-popup);
    }
    .note { max-width: 16rem; padding: var(--space-2); }
    .quote { margin: 0 var(--space-2) var(--space-1); padding-block: 0; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
  `,
})
export class DeleteBarComponent {
  protected readonly deletion = inject(Deletion);
  private readonly list = inject(TimelineEntryListInteractions);
  private readonly texts = inject(TranslateService);
  private readonly calls = inject(CallHistoryActions);
  private readonly ownJid = inject(LoginService).user.value?.userChatId;

  protected readonly above = [...above];
  protected readonly canDelete = computed(
    () => !this.deletion.processing() && this.deletion.messages().length + this.deletion.calls().length > 0,
  );
  protected readonly chosen = computed(() => {
    const { messages, calls } = this.deletion;
    const counts = { messages: messages().length, calls: calls().length };
    return countText(this.texts, counts) || this.texts.getTranslation('timeline.delete.nothing');
  });

  private readonly named = computed(() => [
    ...this.deletion.messages().map(({ content }) => shortQuoteOf(content)),
    ...this.deletion.calls().map((call) => this.calls.nameOf(call)),
  ]);
  protected readonly quoted = computed(() => this.named().slice(0, mostQuoted));
  protected readonly notQuoted = computed(() => this.named().length - this.quoted().length);

  /** Nobody can take from others what others have written, unless they run the room. */
  protected readonly isForAll = (message: Parameters<typeof senderJid>[0]): boolean =>
    this.list.chatRoomDeleteAllowed() || JidHelper.bareJidEquals(senderJid(message), this.ownJid);

  protected readonly staysWithOthers = computed(() => {
    const messages = this.deletion.messages().map(({ content }) => content);
    return messages.length > 0 && (this.deletion.calls().length > 0 || !messages.every(this.isForAll));
  });
}
