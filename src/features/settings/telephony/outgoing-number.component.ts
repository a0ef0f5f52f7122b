import { Component } from '@angular/core';
import { ActiveRouteComponent } from '#features/people/shared/active-route.component';

/** Which of their numbers others see, for people with several lines. */
@Component({
  selector: 'outgoing-number',
  imports: [ActiveRouteComponent],
  template: '<active-route label="settings.activeRoute" hint="settings.activeRoute.hint" />',
})
export class OutgoingNumberComponent {}
