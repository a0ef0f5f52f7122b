import { Component, computed, inject } from '@angular/core';
import type { RouteDetails } from '#api/messages/route-administration';
import { OutgoingRoute } from '#api/messages/routes';
import { RouteStatusIndicatorComponent } from '#features/people/shared/route-status.component';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';

/** Whether the line can be reached right now, and from which phones. */
@Component({
  selector: 'route-state',
  imports: [RouteStatusIndicatorComponent],
  template: '@if (routeId(); as id) { <route-status-indicator showText [routeId]="id" /> }',
})
export class RouteStateComponent {
  private readonly form = inject(FormStateDirective).state;
  protected readonly routeId = computed(() => {
    const [first, ...others] = this.form().objects() as readonly RouteDetails[];
    const route = others.length || this.form().modify() ? undefined : first?.route;
    return route instanceof OutgoingRoute ? undefined : route?.id;
  });
}
