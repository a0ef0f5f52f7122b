import { Component, inject } from '@angular/core';
import { FormFieldBase } from '#ui/forms/fields/form-field';
import { LookupEditComponent } from '#ui/forms/fields/lookup-edit.component';
import { RightsService } from '#ui/frame/contract/rights';

/** Whose plan it is; only those who look after the whole server make one for everybody. */
@Component({
  selector: 'dial-plan-company',
  imports: [LookupEditComponent],
  template: '<lookup-edit [field]="field()" [nullable]="adminAll" />',
})
export class DialPlanCompanyComponent extends FormFieldBase<number> {
  protected readonly adminAll = inject(RightsService).hasRight('Administrator');
}
