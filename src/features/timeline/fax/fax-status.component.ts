import { Component, computed, inject, input, signal } from '@angular/core';
import { OutgoingFaxMessageClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { OutgoingFaxMessageActionRequest } from '#api/messages/outgoing-faxes';
import { DateHelper } from '#foundation/contract/dates';
import { TranslateService } from '#foundation/contract/texts';
import { shortDuration } from '#foundation/format/short-duration';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import type { OutgoingFaxTimelineEntry } from '../entries/call-entries';
import { CallPartyDisplayComponent } from '../shared/call-party-display.component';
import { faxStatus, faxStatusMessage, faxTones } from './fax-status';

/** A fax that was sent, and whether it has arrived. */
@Component({
  selector: 'fax-status',
  imports: [CallPartyDisplayComponent, TranslatePipe],
  host: { '[class]': "'entry ' + tone()" },
  template: `
    <span class="entry-icon" aria-hidden="true"><i class="icon icon-fax"></i></span>
    <div class="line">
      @if (sender(); as colleague) {
        <call-party-display [party]="colleague" /><span class="muted" aria-hidden="true">→</span>
      }
      @if (fax().targetParticipant; as target) {
        <call-party-display [party]="target" />
      } @else {
        <b>{{ message()?.targetNumber }}</b>
      }
      <span class="muted">{{ text() }}</span>
      @if (progress(); as percent) {
        <span
          class="progress"
          role="progressbar"
          aria-valuemin="0"
          aria-valuemax="100"
          [attr.aria-label]="text()"
          [attr.aria-valuenow]="percent"
          [style.--value]="percent + '%'"
        >
          <i></i>
        </span>
      }
      @if (status() === 'Sending' || status() === 'Processing') {
        <button type="button" class="btn btn-s" [disabled]="request.running()" (click)="act('stop')">
          {{ 'timeline.fax.stop' | translate }}
        </button>
      } @else if (status() !== 'Success') {
        <button type="button" class="btn btn-s" [disabled]="request.running()" (click)="act('resend')">
          {{ 'timeline.fax.retry' | translate }}
        </button>
      }
      @if (attempts().length) {
        <button
          type="button"
          class="link"
          [attr.aria-expanded]="showHistory()"
          (click)="showHistory.set(!showHistory())"
        >
          {{ 'timeline.callSymbol.Fax.history' | translate }}
          <i class="icon icon-s icon-chevron-{{ showHistory() ? 'down' : 'right' }}" aria-hidden="true"></i>
        </button>
      }
    </div>
    <time>{{ time() }}</time>
    @if (showHistory()) {
      <ul class="entry-more muted">
        @for (attempt of attempts(); track attempt.id) {
          <li>{{ attempt.text }}</li>
        }
      </ul>
    }
  `,
  styles: `
    .line { flex-wrap: wrap; row-gap: 0; align-items: baseline; container-type: inline-size; }
    .link > .icon { vertical-align: middle; }
    .progress { width: 6rem; }
  `,
})
export class FaxStatusComponent {
  readonly timelineEntry = input.required<OutgoingFaxTimelineEntry>();

  private readonly client = new OutgoingFaxMessageClientService(inject(ApiClientService));
  private readonly texts = inject(TranslateService);
  private readonly user = inject(LoginService).user;

  protected readonly request = injectRequest();
  protected readonly fax = computed(() => this.timelineEntry().content);
  protected readonly message = computed(() => this.fax().outgoingFaxMessage);
  /** Plain where the fax is the user's own. */
  protected readonly sender = computed(() =>
    this.message()?.personId === this.user.value?.userPersonId ? undefined : this.fax().sourceParticipant,
  );
  protected readonly status = computed(() => {
    const message = this.message();
    return message ? faxStatus(message) : 'None';
  });
  protected readonly tone = computed(() => faxTones[this.status()]);
  protected readonly text = computed(() => {
    const message = this.message();
    return message ? faxStatusMessage(this.texts, message) : '';
  });
  /** By the pages that got through; the server tells them of the attempt that is under way. */
  protected readonly progress = computed(() => {
    const { numPages, totalPages = 0 } = this.fax().calls?.at(-1)?.faxMessage ?? {};
    return this.status() === 'Sending' && totalPages && numPages
      ? Math.round((100 * numPages) / totalPages)
      : 0;
  });
  protected readonly showHistory = signal(false);
  /** The server tries several times. */
  protected readonly attempts = computed(() =>
    (this.fax().calls ?? []).map(({ id, startTime, openTime, endTime, faxMessage }) => ({
      id,
      text: [
        DateHelper.formatDateTime(new Date(startTime)),
        endTime && faxMessage && faxStatusMessage(this.texts, faxMessage),
        openTime && endTime && shortDuration(endTime - openTime, this.texts.getUsedLocale()),
      ]
        .filter(Boolean)
        .join(' · '),
    })),
  );
  protected readonly time = computed(() => DateHelper.formatTime(this.timelineEntry().date));

  protected async act(action: 'resend' | 'stop'): Promise<void> {
    const id = this.message()?.id ?? 0;
    await this.request.run(async () => {
      const answer = await this.client.performActions(OutgoingFaxMessageActionRequest.of({ [action]: [id] }));
      const refusal = answer[action]?.get(id)?.trim();
      if (refusal) throw new Error(refusal);
    }, `timeline.fax.${action}.failed`);
  }
}
