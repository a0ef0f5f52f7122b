import { Component } from '@angular/core';

const fail = () => {
  throw new Error('Test error');
};

/** Fails in every way there is, to see what becomes of it in the log and in a report. */
@Component({
  selector: 'test-failures',
  host: { class: 'stack' },
  template: `
    <h2 class="title">Test</h2>
    <div class="line">
      @for (failure of failures; track failure.label) {
        <button class="btn" type="button" (click)="failure.run()">{{ failure.label }}</button>
      }
    </div>
  `,
})
export class TestFailuresComponent {
  protected readonly failures = [
    { label: 'Throw error', run: fail },
    // The framework catches what its own handlers throw.
    { label: 'Throw error outside of the framework', run: () => setTimeout(fail) },
    { label: 'Unhandled rejection', run: () => void Promise.reject(new Error('Test rejection')) },
    { label: 'Unhandled rejection (2)', run: () => void (async () => fail())() },
  ];
}
