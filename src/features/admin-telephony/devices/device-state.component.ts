import { Component, computed, inject } from '@angular/core';
import type { DeviceDetails } from '#api/messages/device-administration';
import { AnsweringMachine, SipClient, SipPhone } from '#api/messages/devices';
import { PresenceService } from '#features/people/contract/presence';
import { PhoneNumberDisplayComponent } from '#features/people/shared/phone-number.component';
import { TranslateService } from '#foundation/contract/texts';
import type { EntityAppSettings } from '#ui/forms/contract/entity-screen';
import { ListDetailSettings } from '#ui/forms/contract/list-details';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { AppRef } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { CredentialsComponent } from '../credentials.component';
import { credentialsOf } from '../sip-credentials';

/** What is to be known of devices before anybody changes them, and what can be done with them from here. */
@Component({
  selector: 'device-state',
  imports: [CredentialsComponent, PhoneNumberDisplayComponent, TranslatePipe],
  host: { class: 'stack', '[style.display]': "form().modify() ? 'none' : null" },
  template: `
    @for (notice of notices(); track notice) {
      <p class="banner tone-warning"><i class="icon icon-warning" aria-hidden="true"></i>{{ notice | translate }}</p>
    }
    @if (presence()?.phoneStatus?.status; as status) {
      <p class="muted">{{ 'DeviceConnectionStatus.' + status | translate }}</p>
    }
    @if (machineId(); as id) {
      <p class="line">
        <phone-number [value]="'listen' + id" [displayValue]="'device.listen' | translate" />
        <phone-number [value]="'record' + id" [displayValue]="'device.record' | translate" />
      </p>
    }
    @if (credentials(); as text) {
      <device-credentials [text]="text" [personIds]="personIds()" />
    }
    @if (accountId(); as id) {
      <button class="btn btn-s" type="button" (click)="createInterconnect($event, id)">
        {{ 'device.action.createInterconnect' | translate }}
      </button>
    }
  `,
})
export class DeviceStateComponent {
  protected readonly form = inject(FormStateDirective).state;
  private readonly texts = inject(TranslateService);
  private readonly app: AppRef<EntityAppSettings> = inject(AppRef);
  private readonly presences = inject(PresenceService, { optional: true });

  private readonly all = computed(() => this.form().objects() as readonly DeviceDetails[]);
  private readonly devices = computed(() => this.all().flatMap(({ device }) => device ?? []));
  private readonly single = computed(() => (this.devices().length === 1 ? this.devices()[0] : undefined));

  protected readonly notices = computed(() => {
    if (this.all().some(({ deviceWithoutUser }) => deviceWithoutUser)) return ['device.withoutUser'];
    return this.all().some(({ deviceWithBannedUser }) => deviceWithBannedUser) ? ['device.bannedUser'] : [];
  });
  protected readonly presence = latestOf(() => {
    const id = this.single()?.id;
    return id ? this.presences?.observeDevicePresence(0, id) : undefined;
  });
  protected readonly machineId = computed(() => {
    const device = this.single();
    return device instanceof AnsweringMachine ? device.id : undefined;
  });
  protected readonly accountId = computed(() => {
    const device = this.single();
    const isOwn = device instanceof SipClient && !device.originalSipClientId;
    return isOwn && this.form().content().editAllowed ? device.id : undefined;
  });
  protected readonly personIds = computed(() => this.devices().map(({ personId }) => personId));
  protected readonly credentials = computed(() =>
    this.form().content().editAllowed
      ? this.devices()
          .flatMap((device) => (device instanceof SipPhone ? credentialsOf(device, this.texts) : []))
          .join('\n\n')
      : '',
  );

  protected createInterconnect(event: Event, interconnectFor: number): void {
    const listDetailSettings = ListDetailSettings.create('SipClient');
    const settings = { listDetailSettings, filter: { interconnectFor } };
    void this.app.openAssociatePopup(
      event.currentTarget as HTMLElement,
      'interconnect',
      this.app.appType,
      settings,
    );
  }
}
