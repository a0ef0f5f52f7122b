import { Component, computed } from '@angular/core';
import {
  type CcItemType,
  DashboardSampleComponent,
} from '#features/callcenter/shared/dashboard-sample.component';
import { ExampleComponent } from './example';

/** A box of the call center's dashboard, by its kind. */
@Component({
  selector: 'dashboard-example',
  imports: [DashboardSampleComponent],
  template: '<cc-dashboard-sample [type]="type()" />',
})
export class DashboardExampleComponent extends ExampleComponent {
  protected readonly type = computed(() => this.parameters().type as CcItemType);
}
