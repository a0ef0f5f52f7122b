/*
 * Lets somebody switch the line with which the person in the form calls. The person's id comes
 * from the form's first object; an effect subscribes to the telephony settings of that id and
 * keeps the latest in a signal, from which the choices and the selected line are derived. A choice
 * is only sent to the server, and the signal changes when the subscription delivers again.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import type { Data } from '../../../api/contract/messages';
import type { VoipSettingsInfoResponse } from '../../../api/messages/telephony-settings';
import type { UserResponse } from '../../../api/messages/user-administration';
import { getLogger } from '../../../foundation/contract/logging';
import { FormStateDirective } from '../../forms/fields/form-state.directive';
import { OptionEditComponent } from '../../forms/fields/option-edit.component';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { toActiveRouteOptions } from '../../people/shared/active-route-options';
import { VoipSettingsInfoService } from '../../settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '../../settings/contract/voip-settings-update';
import { PersonTelephonyComponent } from '../../settings/shared/person-telephony.component';
import { asker, mayChangeLines } from './may-change';

const log = getLogger('ActiveLine');

/** The line with which somebody calls at the moment. */
@Component({
  selector: 'active-line',
  imports: [OptionEditComponent, PersonTelephonyComponent],
  template: `
    @if (options().length) {
      <option-edit
        labelKey="app.dial-card.dial.switch-active-route"
        optionType="ButtonsDropdown"
        [nullable]="false"
        [options]="options()"
        [value]="info()?.activeRouteId"
        [disabled]="!allowed() || options().length < 2"
        (valueChange)="change($event)"
      />
    }
    @if (info()) { <person-telephony [personId]="personId()" /> }
  `,
})
export class ActiveLineComponent {
  private readonly telephony = inject(VoipSettingsInfoService);
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly displays = inject(EntityDisplayService);
  private readonly form = inject(FormStateDirective).state;
  private readonly asker = asker();

  private readonly user = computed(() => this.form().objects()[0] as Data<UserResponse> | undefined);
  /**
   * 0 stands for nobody: without a user or a person id the effect below subscribes to nothing.
   */
  protected readonly personId = computed(() => this.user()?.user?.personId ?? 0);
  protected readonly info = signal<VoipSettingsInfoResponse | undefined>(undefined);
  protected readonly options = computed(() =>
    toActiveRouteOptions(this.info()?.routeSettings, this.displays),
  );
  protected readonly allowed = computed(() => mayChangeLines(this.user(), this.asker()));

  constructor() {
    effect((onCleanup) => {
      const personId = this.personId();
      // Clears the lines of the previous person, which would otherwise stay on screen until the
      // new answer arrives.
      this.info.set(undefined);
      if (personId <= 0) return;
      // Signals read while subscribing must not become dependencies of this effect, or their
      // changes would subscribe anew.
      const subscription = untracked(() =>
        this.telephony.observeVoipSettingsInfo(personId).subscribe({
          next: (info) => this.info.set(info),
          error: (error) => log.reason('VoipSettingsInfo subscription', error)(),
        }),
      );
      // Happens before the effect runs again and when the component goes, so a former person's
      // settings no longer arrive.
      onCleanup(() => subscription.unsubscribe());
    });
  }

  protected change(routeId: unknown): void {
    // Picking the active line again sends nothing; the permission is checked here as well as in
    // the template.
    if (!this.allowed() || routeId === this.info()?.activeRouteId) return;
    this.updates
      .updateActiveRoute(Number(routeId), this.personId())
      .catch((error) => log.reason(`Update active route id to ${routeId}`, error)());
  }
}
