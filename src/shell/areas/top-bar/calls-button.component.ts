import { Component, computed, inject } from '@angular/core';
import { callHistoryApp } from '#features/timeline/contract/apps';
import { countMissedAndUnread, VoipMissedAndUnreadService } from '#features/timeline/contract/missed';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { CountPipe } from '#ui/widgets/count';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';

/** The way to the user's calls, which says how many are missed, unheard or unread; small windows have it in their bottom bar. */
@Component({
  selector: 'calls-button',
  imports: [CountPipe, TooltipDirective, TranslatePipe],
  host: { class: 'line ink' },
  template: `
    @if (phones) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="label() | translate: missed()"
        (click)="open()"
      >
        <i class="icon icon-phone" aria-hidden="true"></i>
        @if (isUnknown()) {
          <span class="count tone-neutral" aria-hidden="true">?</span>
        } @else if (missed(); as count) {
          <span class="count tone-danger" aria-hidden="true">{{ count | count }}</span>
        }
      </button>
    }
  `,
})
export class CallsButtonComponent {
  private readonly app = inject(AppRef);
  protected readonly phones = inject(RightsService).hasRight('AccessVoipFrontend');
  protected readonly missed = countMissedAndUnread();
  protected readonly isUnknown = dataEventToSignal(inject(VoipMissedAndUnreadService).isUnknown);
  protected readonly label = computed(() => {
    if (this.isUnknown()) return 'timeline.own.calls.unknown';
    return this.missed() ? 'timeline.own.calls.missed' : 'timeline.own.calls';
  });

  constructor() {
    this.app.setLayoutingPreferences({
      sizes: [{ width: this.phones ? 48 : 0 }],
      layoutOn: ['Large', 'Medium'],
    });
  }

  protected open(): void {
    void this.app.layoutManager.openApp('Center', 'app.calls', callHistoryApp);
  }
}
