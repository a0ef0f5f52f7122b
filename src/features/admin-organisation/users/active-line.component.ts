import { Component, computed, inject, linkedSignal } from '@angular/core';
import type { Data } from '#api/contract/messages';
import type { UserResponse } from '#api/messages/user-administration';
import { toActiveRouteOptions } from '#features/people/shared/active-route-options';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { PersonTelephonyComponent } from '#features/settings/shared/person-telephony.component';
import { telephonyOf } from '#features/settings/shared/telephony-of';
import { getLogger } from '#foundation/contract/logging';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { OptionEditComponent } from '#ui/forms/fields/option-edit.component';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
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
        [value]="routeId()"
        [disabled]="!allowed() || options().length < 2"
        (valueChange)="change($event)"
      />
    }
    @if (info()) { <person-telephony [personId]="personId()" /> }
  `,
})
export class ActiveLineComponent {
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly displays = inject(EntityDisplayService);
  private readonly form = inject(FormStateDirective).state;
  private readonly asker = asker();

  private readonly user = computed(() => this.form().objects()[0] as Data<UserResponse> | undefined);
  protected readonly personId = computed(() => this.user()?.user?.personId ?? 0);
  private readonly telephony = telephonyOf(this.personId);
  /** Without a person, it would be that of whoever looks. */
  protected readonly info = computed(() => (this.personId() > 0 ? this.telephony() : undefined));
  /** The chosen one at once, unless the server refuses it. */
  protected readonly routeId = linkedSignal(() => this.info()?.activeRouteId);
  protected readonly options = computed(() =>
    toActiveRouteOptions(this.info()?.routeSettings, this.displays),
  );
  protected readonly allowed = computed(() => mayChangeLines(this.user(), this.asker()));

  protected change(routeId: unknown): void {
    if (!this.allowed() || routeId === this.info()?.activeRouteId) return;
    this.routeId.set(Number(routeId));
    this.updates.updateActiveRoute(Number(routeId), this.personId()).catch((error) => {
      log.reason(`Update active route id to ${routeId}`, error)();
      this.routeId.set(this.info()?.activeRouteId);
    });
  }
}
