/*
 * Shows the status indicator for the one line that a form edits. The id is undefined, and the
 * template then empty, when several lines are open, when a new one is being created or when the
 * line is an OutgoingRoute.
 */
import { Component, computed, inject } from '@angular/core';
import type { RouteDetails } from '../../../api/messages/route-administration';
import { OutgoingRoute } from '../../../api/messages/routes';
import { FormStateDirective } from '../../forms/fields/form-state.directive';
import { RouteStatusIndicatorComponent } from '../../people/shared/route-status.component';

/** Whether the line can be reached right now, and a way to call it. Nobody calls those to the outside. */
@Component({
  selector: 'route-head',
  imports: [RouteStatusIndicatorComponent],
  template: '@if (id(); as id) { <route-status-indicator [routeId]="id" /> }',
  styles: 'route-status-indicator { display: block; margin-bottom: var(--space-4); }',
})
export class RouteHeadComponent {
  private readonly form = inject(FormStateDirective).state;
  protected readonly id = computed(() => {
    // A second object means that several are edited at once, for which no single status fits.
    const [details, other] = this.form().objects() as readonly RouteDetails[];
    const route = other || this.form().mode() === 'Create' ? undefined : details?.route;
    return route instanceof OutgoingRoute ? undefined : route?.id;
  });
}
