import { Component, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { getLogger } from '#foundation/contract/logging';
import type { WindowType } from '#foundation/contract/windows';
import { type WindowDiagnosis, WindowManagementService } from '#host/contract/windows';
import { dataEventToSignal } from '#ui/frame/contract/signals';

const log = getLogger('DebugHost');

/** The hidden window's page, which only developers see: from here they look into the other windows. */
@Component({
  selector: 'debug-host',
  template: `
    <p>This is the Api window. Login: {{ status() }}</p>
    <table>
      @for (window of windows; track window) {
        <tr>
          <th scope="row">{{ window }}</th>
          @for (diagnosis of diagnoses; track diagnosis) {
            <td><button class="btn btn-s" type="button" (click)="execDebug(diagnosis, window)">{{ diagnosis }}</button></td>
          }
        </tr>
      }
    </table>
  `,
})
export class DebugHostComponent {
  private readonly host = inject(WindowManagementService);
  protected readonly status = dataEventToSignal(inject(LoginService).onLoggedInChanged);
  protected readonly diagnoses: readonly WindowDiagnosis[] = [
    'pause',
    'halt',
    'snapshot',
    'report',
    'sample',
    'startTrace',
    'stopTrace',
  ];
  protected readonly windows: readonly WindowType[] = [
    'Api',
    'Call',
    'Notification',
    'Login',
    'Tq',
    'Presence',
    'CcDashboard',
  ];

  protected execDebug(diagnosis: WindowDiagnosis, window: WindowType): void {
    this.host.diagnose(diagnosis, window).catch((error) => log.reason(diagnosis, error)());
  }
}
