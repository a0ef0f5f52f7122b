import { Component, inject, signal } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { CallHistoryActionCallbackRequest } from '#api/messages/call-history';
import { AppRef } from '#ui/frame/contract/layout';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallHistoryActions } from '../entry-views/call-entry-actions';
import { ConditionLookupComponent } from '../menu/condition-lookup.component';
import type { AssignCallbackSettings } from './assign-callback-app';

/** Chooses the colleague who calls somebody back. */
@Component({
  selector: 'assign-callback',
  imports: [ConditionLookupComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <condition-lookup
      kind="Colleague"
      label="timeline.menu.callbackBy"
      placeholder="generic.search"
      [chosenId]="personId()"
      (chosen)="personId.set($event)"
    />
    <div class="line">
      <button type="button" class="btn push" (click)="app.close()">{{ 'generic.cancel' | translate }}</button>
      <button type="button" class="btn btn-solid" [disabled]="!personId()" (click)="assign()">
        {{ 'timeline.call.callback-request.doAssign' | translate }}
      </button>
    </div>
  `,
  styles: ':host { padding: 0 var(--space-4) var(--space-4); }',
})
export class AssignCallbackComponent {
  protected readonly app = inject<AppRef<AssignCallbackSettings>>(AppRef);
  private readonly actions = inject(CallHistoryActions);
  private readonly pending = inject(PendingInput);
  protected readonly personId = signal(inject(LoginService).user.value?.userPersonId);

  constructor() {
    this.app.setTitle('timeline.call.action.callbackOther', undefined, 'icon-phone-in');
    this.app.setLayoutingPreferences({ sizes: [{ width: 420 }] });
  }

  protected async assign(): Promise<void> {
    if (!(await this.pending.settled())) return;
    const { callbackRequestId } = this.app.appSettings();
    const assignToPersonId = this.personId();
    this.app.close();
    await this.actions.send(
      CallHistoryActionCallbackRequest.of({ callbackRequestId, action: 'Assign', assignToPersonId }),
    );
  }
}
