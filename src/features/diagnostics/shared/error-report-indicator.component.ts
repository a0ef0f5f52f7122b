import { booleanAttribute, Component, inject, input } from '@angular/core';
import { NotificationService } from '#ui/frame/contract/notifications';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ErrorReportService } from '../contract/error-report';
import { detectedErrors, forgetErrors } from './detected-errors';

/** Appears after an error, and leads to the report. */
@Component({
  selector: 'error-report-indicator',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'no-print', '[class.docu]': 'isDocuAssociate()' },
  template: `
    @if (isDocuAssociate() || errors().has('any')) {
      <button
        class="btn btn-solid btn-icon btn-round tone-danger"
        type="button"
        [attr.aria-label]="'app.errorReport' | translate"
        [text-tooltip]="'app.errorReport' | translate"
        (click)="report()"
      >
        !
      </button>
    }
    @if (!isDocuAssociate() && errors().has('changeDetection')) {
      <button class="btn btn-solid btn-icon btn-round tone-warning" type="button" title="NG0100" (click)="forget()">
        !
      </button>
    }
  `,
  styles: `
    :host:not(.docu) {
      position: fixed;
      inset-block-end: 7.5rem;
      inset-inline-end: calc(25px + env(safe-area-inset-right, 0px));
      z-index: 9000;
      display: grid;
      gap: var(--space-2);
    }
    @media (max-width: 600px) {
      .btn { --control: 1.5rem; }
    }
  `,
})
export class ErrorReportIndicatorComponent {
  /** As a picture in the handbook. */
  readonly isDocuAssociate = input(false, { transform: booleanAttribute });

  protected readonly errors = detectedErrors;
  protected readonly forget = forgetErrors;
  private readonly reports = inject(ErrorReportService, { optional: true });
  private readonly notifications = inject(NotificationService);

  protected report(): void {
    forgetErrors();
    void this.reports?.openErrorReportPage((reason) =>
      this.notifications.publishError(reason, { key: 'app.errorReport.failed' }),
    );
  }
}
