import { Component, computed, inject, input } from '@angular/core';
import { DeviceRowClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { DeviceRequest, DeviceRow } from '#api/messages/device-administration';
import { PresenceService } from '#features/people/contract/presence';
import { DateHelper } from '#foundation/contract/dates';
import { AppRef } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import type { RegistrationsSettings } from '../contract/apps';
import { followRows } from '../follow-rows';
import { DeviceStatusComponent } from './device-status.component';

/** A phone with all places from which it has registered. */
@Component({
  selector: 'device-registrations',
  imports: [DeviceStatusComponent, TranslatePipe],
  host: { class: 'line' },
  template: `
    <device-status [deviceId]="deviceId()" />
    <span class="stack grow">
      <span class="row-name">{{ name() }}</span>
      @for (place of places(); track $index) {
        <small class="muted">
          {{ place.from }}
          @if (place.until) { · {{ 'registrations.until' | translate: place.until }} }
        </small>
      }
    </span>
  `,
  styles: ':host { padding-block: var(--space-1); } .stack { --gap: 0; }',
})
class DeviceRegistrationsComponent {
  readonly deviceId = input.required<number>();
  readonly name = input.required<string>();

  private readonly presences = inject(PresenceService);
  private readonly presence = latestOf(() => this.presences.observeDevicePresence(0, this.deviceId()));
  protected readonly places = computed(() =>
    (this.presence()?.phoneStatus?.details ?? []).map(({ userAgent, info, expires }) => ({
      from: [userAgent, info].filter(Boolean).join(', '),
      until: expires ? DateHelper.formatTime(expires) : '',
    })),
  );
}

/** Which phones of a line have registered with the server, for those who look after it. */
@Component({
  selector: 'line-registrations',
  imports: [DeviceRegistrationsComponent, TranslatePipe],
  template: `
    @for (device of devices(); track device.id) {
      <device-registrations [deviceId]="device.id" [name]="device.name" />
    } @empty {
      @if (rows()) { <p class="muted">{{ 'registrations.none' | translate }}</p> }
    }
  `,
  styles: ':host { display: block; padding: 0 var(--space-4) var(--space-3); }',
})
export class RegistrationsComponent {
  private readonly app = inject<AppRef<RegistrationsSettings>>(AppRef);
  private readonly client = new DeviceRowClientService(inject(ApiClientService));
  protected readonly rows = followRows(
    () =>
      this.client.observeQuery(
        DaoQueryRequest.of({
          request: DeviceRequest.of({ mode: 'SipPhone', routeId: this.app.appSettings().routeId }),
        }),
      ),
    DeviceRow,
  );
  protected readonly devices = computed(() =>
    (this.rows() ?? []).flatMap(({ device }) =>
      device ? { id: device.id, name: device.name || String(device.id) } : [],
    ),
  );

  constructor() {
    this.app.setTitle('registrations', undefined, 'icon-deskphone');
    this.app.setLayoutingPreferences({ sizes: [{ width: 320 }] });
  }
}
