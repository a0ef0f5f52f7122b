import { Component, computed, inject, input } from '@angular/core';
import { PresenceService } from '#features/people/contract/presence';
import { latestOf } from '#ui/frame/contract/signals';

/** A line by its name, which the server is asked for when nobody has yet, and who talks there. */
@Component({
  selector: 'cc-route-name',
  host: { class: 'cut' },
  template: `{{ name() }}@if (agent() && agent() !== name()) { · {{ agent() }} }`,
})
export class RouteNameComponent {
  readonly routeId = input.required<number>();
  readonly agent = input<string>();

  private readonly presence = inject(PresenceService);
  private readonly route = latestOf(() => this.presence.observeRoutePresence(0, this.routeId()));
  protected readonly name = computed(() => this.route()?.displayName);
}
