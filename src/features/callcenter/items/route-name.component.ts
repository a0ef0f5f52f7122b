import { Component, inject, input } from '@angular/core';
import { PresenceService } from '#features/people/contract/presence';
import { latestOf } from '#ui/frame/contract/signals';

/** A line by its name, which the server is asked for when nobody has yet. */
@Component({
  selector: 'cc-route-name',
  host: { class: 'cut' },
  template: '{{ route()?.displayName }}',
})
export class RouteNameComponent {
  readonly routeId = input.required<number>();

  private readonly presence = inject(PresenceService);
  protected readonly route = latestOf(() => this.presence.observeRoutePresence(0, this.routeId()));
}
