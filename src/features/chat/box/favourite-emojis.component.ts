import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, output } from '@angular/core';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { EmojiPreferences } from '../emoji/emoji-preferences';

const maxOffered = 8;

/** The emoji that the user writes most, one click away; the next ones appear beside it. */
@Component({
  selector: 'favourite-emojis',
  imports: [NgTemplateOutlet, TranslatePipe],
  template: `
    <ng-template #button let-emoji>
      <button
        type="button"
        class="btn btn-icon btn-quiet"
        [attr.aria-label]="'messagebox.insertEmoji' | translate: emoji"
        (click)="chosen.emit(emoji)"
      >
        {{ emoji }}
      </button>
    </ng-template>
    @if (favourites()[0]; as emoji) {
      <ng-container [ngTemplateOutlet]="button" [ngTemplateOutletContext]="{ $implicit: emoji }" />
    }
    @if (favourites().length > 1) {
      <span class="popup">
        @for (emoji of favourites().slice(1); track emoji) {
          <ng-container [ngTemplateOutlet]="button" [ngTemplateOutletContext]="{ $implicit: emoji }" />
        }
      </span>
    }
  `,
  styles: `
    :host { position: relative; }
    .popup { display: none; position: absolute; inset: auto 0 100% auto; z-index: 1; }
    @media (hover: hover) {
      :host(:hover) > .popup, :host(:focus-within) > .popup { display: flex; }
    }
  `,
})
export class FavouriteEmojisComponent {
  readonly chosen = output<string>();

  private readonly preferences = inject(EmojiPreferences);
  private readonly used = dataEventToSignal(this.preferences.topEmojis);
  protected readonly favourites = computed(() =>
    this.preferences.top(this.used() ?? {}).slice(0, maxOffered),
  );
}
