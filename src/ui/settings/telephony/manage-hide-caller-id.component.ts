/*
 * Lists the lines from the telephony settings, each with a switch that hides its number, and adds
 * one button that shows several hidden numbers again. The settings and the rights arrive as
 * signals made from events, and each line is passed down to a child that owns its switch. Changes
 * travel the other way through `bindRequest` to `updateRouteRedirects`, as changed copies of
 * routes: the switch sends one, the button several in one call.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Route, type RouteSettings } from '../../../api/messages/routes';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TranslatePipe } from '../../widgets/translate';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingBoxDirective } from '../shared/setting-box.directive';

/** Whether those who are called from this line see its number. */
@Component({
  selector: 'line-caller-id',
  imports: [SettingBoxDirective, TranslatePipe],
  template: `
    <input
      class="switch"
      role="switch"
      [setting]="hidden"
      [attr.aria-label]="'settings.hideCallerId.line' | translate: name()"
      [disabled]="!mayChange()"
    />
  `,
})
class LineCallerIdComponent {
  readonly line = input.required<RouteSettings>();

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  /**
   * Both the line and the user's right must permit the change. Until the rights have arrived the
   * result is false, so the switch starts out disabled.
   */
  protected readonly mayChange = computed(
    () => this.line().redirectSettingAllowed && !!this.rights()?.has('AdminRoutePrivateIdentity'),
  );
  protected readonly name = computed(() => this.line().route?.name ?? '');
  readonly hidden = bindRequest<boolean>(
    computed(() => this.line().route?.privateIdentity),
    (privateIdentity) => {
      // The flag is set on a deep copy, so the route held in the settings is not altered by a
      // change that may still fail. A line without a route gets a new `Route` to carry the flag.
      const route = Object.assign(this.line().route?.deepCopy() ?? new Route(), { privateIdentity });
      return this.updates.updateRouteRedirects(0, [route]);
    },
    { errorKey: 'settings.hideCallerId.failed' },
  );
}

/** From which lines the user calls without showing a number. */
@Component({
  selector: 'manage-hide-caller-id',
  imports: [LineCallerIdComponent, SettingComponent, TranslatePipe],
  template: `
    @for (line of lines(); track line.routeId) {
      <ui-setting
        [text]="line.route?.name || ('settings.line' | translate)"
        [note]="line.route?.internalNumber || line.route?.preferredIdentity"
        [problem]="switch.hidden.problem?.()"
      >
        <line-caller-id #switch [line]="line" />
      </ui-setting>
    }
    @if (hidden().length > 1) {
      <button class="btn btn-quiet" type="button" [disabled]="clearing.processing()" (click)="clearing.set(hidden())">
        {{ 'settings.hideCallerId.clear' | translate }}
      </button>
    }
    <p class="caption muted">{{ 'settings.hideCallerId.hint' | translate }}</p>
  `,
  styles: '.caption { padding-block: var(--space-2); }',
})
export class ManageHideCallerIdComponent {
  private readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly lines = computed(() => this.info()?.routeSettings ?? []);

  private readonly updates = inject(VoipSettingsUpdateService);
  /**
   * While there are no rights yet, `hidden` is an empty list and the button below the lines stays
   * away.
   */
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  /** Those that the user may change. */
  protected readonly hidden = computed(() =>
    this.rights()?.has('AdminRoutePrivateIdentity')
      ? this.lines().flatMap(({ route, redirectSettingAllowed }) =>
          route?.privateIdentity && redirectSettingAllowed ? [route] : [],
        )
      : [],
  );
  /**
   * There is no single stored value behind this button, hence the constant undefined; the binding
   * serves to send and to report `processing`. With three hidden lines, one of which does not
   * allow the change, `hidden` passes two routes and two copies go out with `privateIdentity`
   * false.
   */
  protected readonly clearing = bindRequest<readonly Route[]>(
    computed(() => undefined),
    (routes) =>
      this.updates.updateRouteRedirects(
        0,
        routes.map((route) => Object.assign(route.deepCopy(), { privateIdentity: false })),
      ),
    { errorKey: 'settings.hideCallerId.failed' },
  );
}
