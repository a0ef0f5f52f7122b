import { Component, inject } from '@angular/core';
import { fail, type TestFailure, testFailures } from '#host/contract/test-failures';
import { WindowManagementService } from '#host/contract/windows';

/** Fails in every way there is, to see what becomes of it in the log and in a report. */
@Component({
  selector: 'test-failures',
  host: { class: 'stack' },
  template: `
    <h2 class="title">Test</h2>
    <div class="line">
      <!-- The framework catches what its own handlers throw. -->
      <button class="btn" type="button" (click)="fail()">Throw error</button>
      @for (failure of failures; track failure) {
        <button class="btn" type="button" (click)="testFailures[failure]()">Uncaught {{ failure }}</button>
      }
    </div>
    @if (host; as host) {
      <div class="line">
        @for (failure of failures; track failure) {
          <button class="btn" type="button" (click)="host.failForTest(failure)">Uncaught {{ failure }} in the host</button>
        }
      </div>
    }
  `,
})
export class TestFailuresComponent {
  /** Only the desktop application has one. */
  protected readonly host = inject(WindowManagementService, { optional: true });
  protected readonly fail = fail;
  protected readonly testFailures = testFailures;
  protected readonly failures = Object.keys(testFailures) as TestFailure[];
}
