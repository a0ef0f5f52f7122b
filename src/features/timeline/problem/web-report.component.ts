import { Component, inject, input, resource } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { getLogger } from '#foundation/contract/logging';
import { TranslatePipe } from '#ui/widgets/translate';

const log = getLogger('WebReport');

/** What the server itself has recorded about a call; its markup is shown without anything that could run. */
@Component({
  selector: 'web-report',
  imports: [TranslatePipe],
  template: `
    @if (report.isLoading()) {
      <p class="muted" role="status">{{ 'generic.loading' | translate }}</p>
    } @else if (report.hasValue() && report.value()) {
      <div class="report" [innerHTML]="report.value()"></div>
    } @else {
      <p class="muted">{{ 'timeline.callProblem.noWebReport' | translate }}</p>
    }
  `,
  styles: '.report { max-height: 15rem; overflow: auto; overflow-wrap: anywhere; user-select: text; }',
})
export class WebReportComponent {
  readonly voipCallId = input.required<number>();

  private readonly api = inject(ApiClientService);
  protected readonly report = resource({
    params: () => this.voipCallId(),
    loader: async ({ params, abortSignal: signal }) => {
      try {
        const address = new URL(`../viewErrorReport.html?full=false&voipCallId=${params}`, this.api.baseUrl);
        const answer = await fetch(address, { credentials: 'include', signal });
        if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`);
        return (await answer.text()).trim().replace(/^(?:<br\/>\n)+/, '');
      } catch (error) {
        if (!signal.aborted) log.reason('The report of the server', error)();
        throw error;
      }
    },
  });
}
