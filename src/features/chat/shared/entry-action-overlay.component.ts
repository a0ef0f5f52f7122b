import { DIALOG_DATA, DialogRef } from '@angular/cdk/dialog';
import { NgComponentOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  inject,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { DialButtonsComponent } from '#features/people/shared/dial-buttons.component';
import { TranslateService } from '#foundation/contract/texts';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { EmojiFinder } from '../emoji/emoji-finder';
import type { EntrySheet, SheetChoice } from './entry-action-overlay';

const maxFound = 24;

/** Shows an entry with everything that can be done with it, in a size for fingers. */
@Component({
  selector: 'entry-action-overlay',
  imports: [DialButtonsComponent, NgComponentOutlet, TooltipDirective, TranslatePipe],
  host: { class: 'dialog' },
  template: `
    <div class="shown">
      <ng-container *ngComponentOutlet="sheet.view; inputs: { timelineEntry: sheet.entry }" />
    </div>
    @if (sheet.reactions) {
      @if (searching()) {
        <input
          #term
          type="search"
          class="input"
          [placeholder]="'emoji.finder.placeholder' | translate"
          [attr.aria-label]="'emoji.finder.placeholder' | translate"
          (input)="searchTerm.set(term.value)"
        />
      }
      <div class="reactions">
        @for (emoji of emojis(); track emoji) {
          <button type="button" class="btn btn-icon btn-quiet btn-l" (click)="dialog.close({ reaction: emoji })">{{ emoji }}</button>
        } @empty {
          @if (searchTerm()) {
            <p class="muted">{{ 'emoji.finder.nothing' | translate }}</p>
          }
        }
        <button
          type="button"
          class="btn btn-icon btn-quiet btn-l"
          [attr.aria-pressed]="searching()"
          [text-tooltip]="'emoji.finder.placeholder' | translate"
          (click)="searching.set(!searching())"
        >
          <i class="icon icon-search" aria-hidden="true"></i>
        </button>
      </div>
    }
    @if (sheet.numberToCall; as number) {
      <p class="muted">{{ 'generic.makeCallTo' | translate: number }}</p>
      <div class="line">
        <dial-buttons showCopyNumber [phoneNumberToCall]="number" (onInitiateCall)="dialog.close()" />
      </div>
    }
    <div>
      @for (option of sheet.options; track option.value) {
        @if (option.apart) { <div class="menu-sep"></div> }
        <button
          type="button"
          class="menu-item"
          [class.tone-danger]="option.danger"
          (click)="dialog.close({ action: option.value })"
        >
          <i class="icon icon-l {{ option.iconCssClass }}" aria-hidden="true"></i>
          {{ option.labelKey! | translate }}
        </button>
      }
    </div>
  `,
  styles: `
    :host { max-height: 90vh; overflow: auto; }
    .shown { max-height: 30vh; overflow: auto; user-select: text; }
    .reactions { flex-wrap: wrap; font-size: 1.5rem; }
  `,
})
export class EntryActionOverlayComponent {
  protected readonly sheet = inject<EntrySheet<unknown>>(DIALOG_DATA);
  protected readonly dialog = inject<DialogRef<SheetChoice<unknown>>>(DialogRef);

  private readonly texts = inject(TranslateService);
  protected readonly searching = signal(false);
  protected readonly searchTerm = signal('');
  private readonly field = viewChild<ElementRef<HTMLElement>>('term');
  private readonly finder = resource({
    params: () => this.searching() || undefined,
    loader: () => EmojiFinder.load(this.texts.usedLanguage),
  });
  protected readonly emojis = computed(() => {
    if (!this.searching()) return this.sheet.reactions ?? [];
    const found = this.finder.hasValue() ? this.finder.value().search(this.searchTerm(), maxFound) : [];
    return found.map(({ emoji }) => emoji);
  });

  constructor() {
    afterRenderEffect(() => this.field()?.nativeElement.focus());
  }
}
