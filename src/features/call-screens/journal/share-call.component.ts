import { Component, computed, inject, input, signal } from '@angular/core';
import type { HistoryCall } from '#api/messages/call-history';
import { injectOutsideCompany } from '#features/people/shared/outside-company';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { RightsService } from '#ui/frame/contract/rights';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { shareApp } from '../contract/apps';
import { getCallJournalDetails, mailOf } from './call-summary';

const log = getLogger('ShareCall');
const doneMsecs = 2000;

/** Hands a past call with its notes to somebody else. */
@Component({
  selector: 'share-call',
  imports: [PopupAnchorDirective, TooltipDirective, TranslatePipe],
  host: { class: 'line', style: 'flex: none' },
  template: `
    <a class="btn btn-icon btn-quiet" [href]="mail()" [text-tooltip]="'callJournal.sendMail' | translate">
      <i class="icon icon-mail" aria-hidden="true"></i>
    </a>
    @if (mayChat) {
      <button class="btn btn-icon btn-quiet" type="button" [clickPopup]="chat" [text-tooltip]="'app.shareWith' | translate">
        <i class="icon icon-chat" aria-hidden="true"></i>
      </button>
    }
    <button class="btn btn-icon btn-quiet" type="button" [text-tooltip]="'generic.copy' | translate" (click)="copyToClipboard()">
      <i [class]="'icon icon-' + (copySuccess() ? 'check' : 'copy')" aria-hidden="true"></i>
    </button>
  `,
})
export class ShareCallComponent {
  readonly call = input.required<HistoryCall>();

  protected readonly mayChat = inject(RightsService).hasRight('XmppSend');
  protected readonly copySuccess = signal(false);
  private readonly names = {
    texts: inject(TranslateService),
    displays: inject(EntityDisplayService),
    companyOf: injectOutsideCompany(),
  };
  private readonly summary = computed(() => getCallJournalDetails(this.call(), this.names));
  protected readonly mail = computed(() => mailOf(this.summary()));
  protected readonly chat: PopupSettings = {
    info: () => ({ type: shareApp, settings: { text: this.summary().body } }),
  };

  protected async copyToClipboard(): Promise<void> {
    try {
      await navigator.clipboard.writeText(this.summary().body);
      this.copySuccess.set(true);
      setTimeout(() => this.copySuccess.set(false), doneMsecs);
    } catch (error) {
      log.reason('Copy to clipboard', error)();
    }
  }
}
