import { Component, computed, inject, input } from '@angular/core';
import type { DeviceSettings } from '#api/messages/call-actions';
import { RouteDeviceDndUpdate, RouteDndUpdate, type RouteSettings } from '#api/messages/routes';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { TranslatePipe } from '#ui/widgets/translate';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { knockFailed, updateOf } from '../shared/dnd-changes';
import { SettingBoxDirective } from '../shared/setting-box.directive';
import { ownMessages } from './own-messages';

/** Whether calls ring on one line or one of its phones, and whether they knock while somebody speaks there. */
@Component({
  selector: 'dnd-switches',
  imports: [SettingBoxDirective, TranslatePipe],
  host: { class: 'line', role: 'group', '[attr.aria-label]': 'name()' },
  template: `
    <label class="choice">
      <input class="check" [setting]="dnd" [disabled]="disabled()" />{{ 'settings.dnd' | translate }}
    </label>
    <label class="choice">
      <input class="check" [setting]="knock" [disabled]="disabled()" />{{ 'settings.knock' | translate }}
    </label>
  `,
  styles: ':host { --gap: var(--space-4); }',
})
export class DndSwitchesComponent {
  /** 0 for the user. */
  readonly personId = input.required<number>();
  readonly line = input.required<RouteSettings>();
  /** The whole line without it. */
  readonly device = input<DeviceSettings>();
  /** Of the line or the phone. */
  readonly name = input.required<string>();
  readonly disabled = input(false);

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly messageFor = ownMessages(this.personId);
  private readonly state = computed(() => this.device() ?? this.line());

  protected readonly dnd = bindRequest<boolean>(
    computed(() => this.state().dnd),
    (dnd) => this.change({ dnd }),
    { errorKey: 'profile.routing.dnd.failed' },
  );
  protected readonly knock = bindRequest<boolean>(
    computed(() => !this.state().busyWhileTalking),
    (knock) => this.change({ knock }, knockFailed),
    { errorKey: knockFailed },
  );

  private change(
    change: { readonly dnd: boolean } | { readonly knock: boolean },
    errorKey?: string,
  ): Promise<void> {
    const { routeId } = this.line();
    const deviceId = this.device()?.deviceId;
    const updatesFor = ({ routeSettings }: VoipSettingsInfoResponse) => {
      const line = routeSettings?.find((one) => one.routeId === routeId);
      const device = line?.deviceSettings?.find((one) => one.deviceId === deviceId);
      const state = device ?? line ?? this.state();
      const message = this.messageFor('dnd' in change ? change.dnd : state.dnd);
      const dndUpdate = updateOf(state, { ...change, message });
      return deviceId === undefined
        ? { lines: [RouteDndUpdate.of({ routeId, dndUpdate })] }
        : { devices: [RouteDeviceDndUpdate.of({ routeId, deviceId, dndUpdate })] };
    };
    return this.updates.setDnd(this.personId(), updatesFor, errorKey);
  }
}
