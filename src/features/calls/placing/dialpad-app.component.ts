import { Component, effect, inject } from '@angular/core';
import { searchResultsApp } from '#features/people/contract/apps';
import { getLogger } from '#foundation/contract/logging';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { CallControlService } from '../contract/calls';
import type { KeyReceiver } from '../contract/dial-pad';
import { DialpadComponent } from '../shared/dialpad.component';

const log = getLogger('DialpadApp');

/** Its keys go into the running call, or into the field where numbers are dialled. */
@Component({
  selector: 'dialpad-app',
  host: { '(click)': 'keep($event)' },
  imports: [DialpadComponent],
  template: '<dialpad (onEntry)="press($event)" />',
  styles: ':host { display: grid; padding: var(--space-3); }',
})
export class DialpadAppComponent {
  private readonly calls = inject(CallControlService);
  private readonly layout = inject(LayoutManager);

  constructor() {
    const app = inject(AppRef);
    app.setTitle('app.dialpad', undefined, 'icon-keypad');
    effect(() =>
      app.setLayoutingPreferences({
        sizes: [{ width: 264, height: 218 }],
        layoutOn: ['Large', 'Medium'],
        tabable: false,
        // What the first digit finds leaves the keys free for the next one.
        besidePopups: !!this.layout.getAppRefsByType(searchResultsApp).length,
      }),
    );
    app.setKeepOpen('Always');
    app.setLayoutingImportance(200);
  }

  protected press(key: string): void {
    const call = this.calls.ownActiveCalls.value?.calls.find(
      ({ callActionInfo }) => callActionInfo.currentWebRtcCall,
    );
    if (!call?.callActionInfo.canSendDtmf) {
      this.type(key, true);
      return;
    }
    // People type their PINs here, so no log line may hold the key.
    log.reason('Sending a key', this.calls.sendDtmf(call, key))();
    this.type('*', false);
  }

  /** Whoever stands behind must not take the click for a sign that the user has left. */
  protected keep(event: Event): void {
    event.stopPropagation();
    event.preventDefault();
  }

  private type(text: string, isTyped: boolean): void {
    const fields = this.layout
      .getAllAppRefs()
      .filter(({ instance }) => typeof (instance as Partial<KeyReceiver>)?.insertAtCursor === 'function');
    const field = fields.find(({ appId }) => appId === 'app.globalSearch') ?? fields[0];
    if (field) (field.instance as KeyReceiver).insertAtCursor(text, isTyped);
    else log.w('There is no field for numbers')();
  }
}
