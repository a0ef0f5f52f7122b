import { Component, inject } from '@angular/core';
import { CallInitiationHelper } from '../../calls/contract/call-initiation';
import { AppRef } from '../../shell/contract/layout';
import { TranslatePipe } from '../../widgets/translate';
import type { VcardPhoneNumber } from '../contract/dial-card';
import { PersonAvatarComponent } from '../shared/person-avatar.component';

/** Who somebody is, and every way to reach them. */
@Component({
  selector: 'dial-card',
  imports: [PersonAvatarComponent, TranslatePipe],
  template: `
    <person-avatar avatarSize="Large" showIndicator [contactId]="target().personId" [jid]="target().jid" />
    <button type="button" class="btn btn-solid" (click)="call()">{{ 'dial.call' | translate }}</button>
  `,
})
export class DialCardComponent {
  private readonly app = inject<AppRef<VcardPhoneNumber>>(AppRef);
  private readonly calls = inject(CallInitiationHelper);
  protected readonly target = this.app.appSettings;

  protected call(): void {
    const { phoneNumber } = this.target();
    if (phoneNumber) this.calls.call(phoneNumber, { success: () => this.app.close() });
  }
}
