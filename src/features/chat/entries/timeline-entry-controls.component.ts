import { Component, computed, inject, input } from '@angular/core';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { ChatMessageData } from '../contract/chat-message';
import { emojiFinderApp, followPicked } from '../emoji/emoji-picker-app';
import { EntryInUseDirective } from '../shared/entry-in-use';
import { EntryMenuComponent } from '../shared/entry-menu.component';
import { EntryActions } from './entry-actions';
import type { MessageAction } from './message-options';

const maxSuggested = 3;
/** The others are in the menu. */
const isAtHand = ({ value }: { readonly value: MessageAction }) => value === 'reply' || value === 'edit';

/** What can be done with a message; shows while the pointer or the keyboard is there. */
@Component({
  selector: 'timeline-entry-controls',
  imports: [EntryMenuComponent, PopupAnchorDirective, TooltipDirective, TranslatePipe],
  template: `
    <div class="popup">
      @if (actions.mayWrite(message())) {
        @for (emoji of suggested(); track emoji) {
          <button
            type="button"
            class="btn btn-icon btn-quiet btn-s"
            [attr.aria-label]="'timeline.controls.chat.reactWith' | translate: emoji"
            (click)="actions.reactWith(message(), emoji, embedIndex())"
          >
            {{ emoji }}
          </button>
        }
        <button
          type="button"
          class="btn btn-icon btn-quiet btn-s"
          [text-tooltip]="'timeline.controls.chat.react' | translate"
          [clickPopup]="picker"
        >
          <i class="icon icon-emoji" aria-hidden="true"></i>
        </button>
      }
      @for (option of atHand(); track option.value) {
        <button
          type="button"
          class="btn btn-icon btn-quiet btn-s"
          [text-tooltip]="option.labelKey! | translate"
          (click)="run(option.value)"
        >
          <i class="icon {{ option.iconCssClass }}" aria-hidden="true"></i>
        </button>
      }
      <entry-menu [options]="others()" (chosen)="run($event)" (isOpen)="entry.menuOpen.set($event)" />
    </div>
  `,
  styles: `
    /* As high as the message, so that they stay in sight where its beginning isn't. */
    :host {
      position: absolute;
      inset: calc(-1 * var(--space-3)) 0 0 auto;
      z-index: 1;
      pointer-events: none;
    }
    .popup {
      position: sticky;
      top: 2.75rem;
      display: flex;
      pointer-events: auto;
    }
  `,
})
export class TimelineEntryControlsComponent {
  readonly message = input.required<ChatMessageData>();
  /** Tells what the user has selected of it by now. */
  readonly selectedText = input<() => string>();
  readonly embedIndex = input<number>();
  /** What can be taken out of the message. */
  readonly part = input<string>();

  protected readonly actions = inject(EntryActions);
  protected readonly entry = inject(EntryInUseDirective);
  private readonly options = computed(() => this.actions.optionsFor(this.message(), this.part()));
  protected readonly atHand = computed(() => this.options().filter(isAtHand));
  protected readonly others = computed(() => this.options().filter((option) => !isAtHand(option)));
  protected readonly suggested = computed(() => this.actions.suggestReactions(this.message(), maxSuggested));

  protected readonly picker: PopupSettings = {
    info: () => ({ type: emojiFinderApp, settings: { reaction: true } }),
    onCreate: (popup) => {
      this.entry.menuOpen.set(true);
      followPicked(popup, (emoji) => void this.actions.reactWith(this.message(), emoji, this.embedIndex()));
    },
    onClose: () => this.entry.menuOpen.set(false),
  };

  protected run(action: MessageAction): void {
    const [selectedText, embedIndex, part] = [this.selectedText()?.(), this.embedIndex(), this.part()];
    void this.actions.run(action, this.message(), { selectedText, embedIndex, part });
  }
}
