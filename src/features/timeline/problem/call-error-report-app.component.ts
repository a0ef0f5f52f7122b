import { Component, effect, inject, signal } from '@angular/core';
import { CallErrorReportClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { ErrorReport } from '#api/messages/call-actions';
import { ErrorReportService } from '#features/diagnostics/contract/error-report';
import { NativeIntegrationService } from '#features/phone-shell/contract/native-integration';
import { getLogger } from '#foundation/contract/logging';
import { HostProcessService } from '#host/contract/host-process';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { FileUploadService } from '#ui/frame/contract/upload';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import type { CallErrorReportSettings } from '../contract/apps';
import { describeReason, logFileName, uploadLog } from './log-file';
import { WebReportComponent } from './web-report.component';

const log = getLogger('CallErrorReport');

/** Tells the administration what was wrong with a call, with the log of this program if there is one. */
@Component({
  selector: 'call-error-report-app',
  imports: [TranslatePipe, WebReportComponent],
  host: { class: 'stack' },
  template: `
    <p class="muted">{{ call }}</p>
    <textarea
      #description
      class="input"
      rows="8"
      [attr.aria-label]="'timeline.callProblem.reportPlaceholder' | translate"
      [placeholder]="'timeline.callProblem.reportPlaceholder' | translate"
      [disabled]="request.running()"
      [value]="text()"
      (input)="text.set(description.value)"
    ></textarea>
    <div class="line">
      <button type="button" class="btn btn-quiet push" (click)="app.close()">{{ 'generic.cancel' | translate }}</button>
      <button
        type="button"
        class="btn btn-solid"
        [attr.aria-busy]="request.running()"
        [disabled]="request.running() || !text().trim()"
        (click)="reportError()"
      >
        {{ 'timeline.callProblem.send' | translate }}
      </button>
    </div>
    @if (mayReport) { <web-report [voipCallId]="app.appSettings().voipCallId" /> }
  `,
  styles: ':host { padding: 0 var(--space-4) var(--space-4); }',
})
export class CallErrorReportAppComponent {
  protected readonly app = inject<AppRef<CallErrorReportSettings>>(AppRef);
  protected readonly mayReport = inject(RightsService).hasRight('SendProblemReports');
  private readonly client = new CallErrorReportClientService(inject(ApiClientService));
  private readonly reports = inject(ErrorReportService, { optional: true });
  private readonly host = inject(HostProcessService, { optional: true });
  private readonly uploads = inject(FileUploadService, { optional: true });
  private readonly notifications = inject(NotificationService);

  protected readonly call = this.app.appSettings().voipCallDisplay;
  protected readonly text = signal('');
  protected readonly request = injectRequest();

  constructor() {
    this.app.setTitle('timeline.callProblem.report', undefined, 'icon-warning');
    this.app.setLayoutingPreferences({ sizes: [{ width: 420 }] });
    effect(() => this.app.closeProhibited.set(!!this.text().trim()));
    const phone = inject(NativeIntegrationService, { optional: true });
    if (phone && !phone.callErrorReportPopup && this.mayReport) {
      // The phone asks in a window of its own, with the log that is needed there.
      const { voipCallId, voipCallDisplay } = this.app.appSettings();
      void this.reports?.openErrorReportPage(undefined, { id: String(voipCallId), label: voipCallDisplay });
      this.app.close();
    }
  }

  protected async reportError(): Promise<void> {
    const { voipCallId } = this.app.appSettings();
    const sent = await this.request.run(async () => {
      const report = await this.describe(this.text().trim());
      const answer = await this.client.sendErrorReport(ErrorReport.of({ ...report, voipCallId }));
      if (answer && answer !== 'Done' && answer !== 'Ok') throw new Error(answer);
    }, 'timeline.callProblem.report');
    if (!sent) return;
    this.notifications.publishInfo([{ key: 'timeline.callProblem.sent' }]);
    this.app.close();
  }

  /** A log that can't be had never keeps the report back; why it is missing helps as well. */
  private async describe(description: string) {
    let failed = 'ERROR';
    try {
      const lines = await (this.host?.getLogMessages() ?? this.reports?.fetchLogData());
      if (!lines?.length || !this.uploads) return { description };
      failed = 'UPLOAD ERROR';
      return { description, logDocumentId: await uploadLog(this.uploads, lines, logFileName(new Date())) };
    } catch (error) {
      log.reason('The log cannot be sent with the report of a call', error)();
      return { description: `${description}\n\n>>> ${failed}\n${describeReason(error)}` };
    }
  }
}
