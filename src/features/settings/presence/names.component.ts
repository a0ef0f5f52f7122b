import { Component } from '@angular/core';
import { shortNameForCompanyEntityDisplay } from '#features/people/contract/avatar-info';
import { showCallParticipantSalutation } from '#features/people/shared/salutation';
import { UserFieldsComponent } from '../extended/user-fields.component';
import { bindStored } from '../shared/binding';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

/** How people and companies are called. */
@Component({
  selector: 'names-settings',
  imports: [SettingSwitchComponent, UserFieldsComponent],
  template: `
    <user-fields-settings />
    <setting-switch label="settings.callSalutation" [binding]="salutation" />
    <setting-switch label="settings.shortCompanyNames" [binding]="shortCompanies" />
  `,
})
export class NamesComponent {
  protected readonly salutation = bindStored(showCallParticipantSalutation);
  protected readonly shortCompanies = bindStored(shortNameForCompanyEntityDisplay);
}
