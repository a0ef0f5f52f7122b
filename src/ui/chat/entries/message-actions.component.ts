import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, inject, input } from '@angular/core';
import { PopupAnchorDirective, type PopupSettings } from '../../shell/shared/popup-anchor';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import type { ChatMessageData } from '../contract/chat-message';
import { emojiPickerApp, followPicked } from '../emoji/emoji-picker-app';
import { parseTextContent, textOf } from '../shared/message-parts';
import { EntryActions } from './entry-actions';
import { EntryInUseDirective } from './entry-in-use';

/** What can be done with a message; shows while the pointer or the keyboard is there. */
@Component({
  selector: 'message-actions',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, PopupAnchorDirective, TooltipDirective, TranslatePipe],
  host: { class: 'popup' },
  template: `
    <button
      type="button"
      class="btn btn-icon btn-quiet btn-s"
      [text-tooltip]="'timeline.controls.chat.react' | translate"
      [clickPopup]="picker"
    >
      <i class="icon icon-emoji" aria-hidden="true"></i>
    </button>
    <button
      type="button"
      class="btn btn-icon btn-quiet btn-s"
      [text-tooltip]="'timeline.controls.chat.reply' | translate"
      (click)="reply()"
    >
      <i class="icon icon-reply" aria-hidden="true"></i>
    </button>
    @if (isOwn() && !message().vote) {
      <button
        type="button"
        class="btn btn-icon btn-quiet btn-s"
        [text-tooltip]="'timeline.controls.chat.edit' | translate"
        (click)="actions.edit(message())"
      >
        <i class="icon icon-edit" aria-hidden="true"></i>
      </button>
    }
    <button
      type="button"
      class="btn btn-icon btn-quiet btn-s"
      [text-tooltip]="'timeline.controls.more' | translate"
      [cdkMenuTriggerFor]="menu"
      (cdkMenuOpened)="entry.menuOpen.set(true)"
      (cdkMenuClosed)="entry.menuOpen.set(false)"
    >
      <i class="icon icon-more" aria-hidden="true"></i>
    </button>
    <ng-template #menu>
      <div class="popup menu" cdkMenu>
        <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="copy()">
          <i class="icon icon-copy" aria-hidden="true"></i>{{ 'timeline.controls.chat.copy' | translate }}
        </button>
        @if (message().vote) {
          <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="actions.askAgain(message())">
            <i class="icon icon-poll" aria-hidden="true"></i>{{ 'poll.askAgain' | translate }}
          </button>
        } @else {
          <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="actions.forward(message())">
            <i class="icon icon-forward" aria-hidden="true"></i>{{ 'timeline.controls.chat.share' | translate }}
          </button>
          @if (canBecomeTask()) {
            <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="actions.makeTask(message())">
              <i class="icon icon-task" aria-hidden="true"></i>{{ 'timeline.controls.chat.make-todo' | translate }}
            </button>
          }
        }
        <div class="menu-sep"></div>
        <button type="button" class="menu-item tone-danger" cdkMenuItem (cdkMenuItemTriggered)="actions.remove(message(), false)">
          <i class="icon icon-delete" aria-hidden="true"></i>{{ 'timeline.chat.delete.forMe' | translate }}
        </button>
        @if (actions.mayDeleteForAll(message())) {
          <button type="button" class="menu-item tone-danger" cdkMenuItem (cdkMenuItemTriggered)="actions.remove(message(), true)">
            <i class="icon icon-delete" aria-hidden="true"></i>{{ 'timeline.chat.delete.forAll' | translate }}
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: `
    :host {
      position: absolute;
      top: calc(-1 * var(--space-3));
      inset-inline-end: 0;
      z-index: 1;
      display: flex;
    }
  `,
})
export class MessageActionsComponent {
  readonly message = input.required<ChatMessageData>();
  /** What the user has selected of it. */
  readonly selectedText = input('');
  readonly embedIndex = input<number>();

  protected readonly actions = inject(EntryActions);
  protected readonly entry = inject(EntryInUseDirective);
  protected readonly isOwn = computed(() => this.actions.isOwn(this.message()));
  private readonly text = computed(() => parseTextContent(this.message()).map(textOf).join(''));
  protected readonly canBecomeTask = computed(() => !this.message().todo && this.actions.hasTasks());

  protected readonly picker: PopupSettings = {
    info: () => ({ type: emojiPickerApp, settings: { reaction: true } }),
    onCreate: (popup) =>
      followPicked(popup, (emoji) => void this.actions.reactWith(this.message(), emoji, this.embedIndex())),
  };

  protected reply(): void {
    void this.actions.reply(this.message(), this.selectedText() || this.text());
  }

  protected copy(): void {
    void navigator.clipboard.writeText(this.text() || (this.message().text ?? ''));
  }
}
