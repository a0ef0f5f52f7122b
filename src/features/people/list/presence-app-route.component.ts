import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { KeyListItemDirective } from '#ui/widgets/key-list';
import { popupForDialCard } from '../contract/dial-card';
import type { RoutePresence } from '../contract/presence';
import { dialoutNumberOfRoute } from '../shared/dialout-number';
import { OpenPersonService } from '../shared/open-person';
import { routeSignOf } from '../shared/presence-sign';
import { describeRoute } from '../shared/presence-text';
import { RowPictureComponent } from '../shared/row-picture.component';
import { RowCallButtonComponent } from './call-button.component';
import { PickupCallComponent } from './pickup-call.component';

/** A line in a presence list, such as that of a team. */
@Component({
  selector: 'presence-app-route',
  imports: [
    AvatarPictureComponent,
    KeyListItemDirective,
    PickupCallComponent,
    PopupAnchorDirective,
    RowCallButtonComponent,
    RowPictureComponent,
  ],
  template: `
    <div
      class="row"
      [class.row-ringing]="routePresence().phoneStatus?.ringingIncomingCall"
      [hoverPopup]="app.viewPortInfo().small ? undefined : card"
    >
      <row-picture [popup]="card">
        <ui-avatar [icon]="routePresence().isOfGroup ? 'headset' : 'route'" [presence]="sign()" />
      </row-picture>
      <button
        type="button"
        ui-key-item
        class="row-main"
        (click)="opening.openRoute(routePresence(), app)"
      >
        <span class="row-name" [title]="routePresence().displayName">{{ routePresence().displayName }}</span>
        @if (shownDetail(); as text) { <small>{{ text }}</small> }
      </button>
      <span class="row-end">
        <pickup-call-button brief [presence]="routePresence()" />
        <row-call-button [number]="number()" [name]="routePresence().displayName" />
        {{ routePresence().internalNumber }}
      </span>
    </div>
  `,
})
export class PresenceAppRouteComponent {
  readonly routePresence = input.required<RoutePresence>();
  /** In place of how the line stands. */
  readonly detail = input<string>();

  protected readonly app = inject(AppRef);
  private readonly texts = inject(TranslateService);
  protected readonly shownDetail = computed(
    () => this.detail() ?? describeRoute(this.routePresence(), this.texts),
  );
  protected readonly opening = inject(OpenPersonService);
  protected readonly sign = computed(() => routeSignOf(this.routePresence()));
  protected readonly number = computed(() => dialoutNumberOfRoute(this.routePresence()));
  protected readonly card = {
    ...popupForDialCard(() => ({ routeId: this.routePresence().routeId })),
    disableClick: true,
  };
}
