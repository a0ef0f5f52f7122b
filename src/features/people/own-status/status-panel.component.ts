import { Component, computed, DestroyRef, ElementRef, inject } from '@angular/core';
import { callTime } from '#features/call-screens/shared/call-state';
import { secondsTick } from '#features/call-screens/shared/seconds-tick';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { deviceTypeIcons } from '#features/calls/shared/dial-target';
import { StatusAppService } from '#features/chat/contract/own-status';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import { statusPopupCallCenterMode } from '#features/settings/contract/status-popup';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { bindRequest, bindStored } from '#features/settings/shared/binding';
import { bindCallDevice } from '#features/settings/shared/call-device';
import { IncomingDeviceInfoComponent } from '#features/settings/shared/incoming-device-info.component';
import { ManagePhoneStatusComponent } from '#features/settings/shared/manage-phone-status.component';
import { ProfileListComponent } from '#features/settings/shared/profile-list.component';
import { SettingChoiceComponent } from '#features/settings/shared/setting-controls.component';
import { SettingTextComponent } from '#features/settings/shared/setting-text.component';
import { StatusSettingComponent } from '#features/settings/shared/status-setting.component';
import { WorkStatusComponent } from '#features/settings/shared/work-status.component';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { TourService } from '#features/tour/contract/tour';
import { InputSelectableService } from '#ui/frame/contract/keyboard';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { PresenceService } from '../contract/presence';
import type { PresenceStatusMessages } from '../contract/status-messages';
import { ActiveRouteComponent } from '../shared/active-route.component';

/** How the user can be reached: by chat and phone, on which line, with which device. */
@Component({
  selector: 'phone-status-panel',
  imports: [
    ActiveRouteComponent,
    IncomingDeviceInfoComponent,
    ManagePhoneStatusComponent,
    ProfileListComponent,
    SettingChoiceComponent,
    SettingTextComponent,
    StatusSettingComponent,
    TranslatePipe,
    WorkStatusComponent,
  ],
  template: `
    <manage-phone-status tour-step="general.status.phone" brief />
    @if (canChat) {
      <status-setting
        tour-step="general.status.chat"
        label="status.chat"
        brief
        offersDnd
        [binding]="chatStatus"
      />
    }
    <active-route label="app.dial-card.dial.switch-active-route" />
    @if (devices().length > 1) {
      <setting-choice
        tour-step="general.status.device"
        label="status.device"
        [options]="devices()"
        [binding]="device.type"
        [more]="settings ? openDevices : undefined"
      />
    }
    @if (device.type.value() === 'External') {
      <setting-text label="settings.dialWith.number" type="tel" placeholder="profile.target.number" [binding]="device.externalNumber" />
    }
    @if ((voip()?.profiles?.length ?? 0) > 1) {
      <profile-list tour-step="general.status.profile" label="status.profile.title" hint="status.profile.hint" [disabled]="!canEdit" />
    }
    @if (callCenter.value() && profileTime(); as time) { <p class="muted">{{ 'status.profile-since' | translate: time }}</p> }
    <work-status />
    <button class="btn btn-quiet flush" type="button" tour-step="general.status.history" (click)="openTimeline()">
      <i class="icon icon-clock" aria-hidden="true"></i>{{ 'people.history' | translate }}
    </button>
    @if (tours && !app.viewPortInfo().small) {
      <button class="btn btn-quiet" type="button" (click)="explain()">
        <i class="icon icon-help" aria-hidden="true"></i>{{ 'tour.status.open' | translate }}
      </button>
    }
    <incoming-device-info class="reach">
      @if (canEdit && settings) {
        <button class="btn" type="button" (click)="openRedirects()">
          {{ (isRedirected() ? 'people.reach.change' : 'status.redirect') | translate }}
        </button>
      }
    </incoming-device-info>
  `,
  styles: `
    :host { display: block; padding: var(--space-2) var(--space-4) var(--space-3); }
    .reach { display: block; margin-top: var(--space-2); border-top: 1px solid var(--border); }
  `,
})
export class PhoneStatusPanelComponent {
  protected readonly app = inject(AppRef);
  protected readonly tours = inject(TourService, { optional: true });
  private readonly rights = inject(RightsService);
  private readonly status = inject(StatusAppService);
  private readonly deviceSettings = inject(CallControlSettingsService);
  private readonly timelines = inject(TimelineOpenService, { optional: true });

  protected readonly settings = inject(UnifiedSettingsService, { optional: true });

  protected readonly canChat = this.rights.hasRight('XmppSend');
  protected readonly canEdit = this.rights.hasRight('EditOwnVoipProfiles');

  protected readonly chatStatus = bindRequest<PresenceStatusMessages>(
    dataEventToSignal(this.status.chatStatus),
    (chosen) => this.status.setChatStatusInternal(chosen),
    { errorKey: 'presence.own.status.failed' },
  );

  private readonly info = inject(VoipSettingsInfoService);
  protected readonly voip = dataEventToSignal(this.info.voipSettingsInfo);

  private readonly available = dataEventToSignal(this.deviceSettings.availableCallDeviceSettings);
  protected readonly devices = computed(
    () =>
      this.available()?.deviceTypes.map((value) => ({
        value,
        labelKey: `people.device.${value}`,
        icon: deviceTypeIcons[value],
      })) ?? [],
  );
  protected readonly device = bindCallDevice();

  protected readonly callCenter = bindStored(statusPopupCallCenterMode);
  private readonly presence = dataEventToSignal(inject(PresenceService).onOwnGlobalPersonPresence);
  private readonly now = secondsTick();
  /** By which this computer's clock is ahead of the server's. */
  private readonly ahead = dataEventToSignal(this.info.serverClockDelta);
  protected readonly profileTime = computed(() => {
    const since = this.presence()?.phoneStatus?.profileSinceDate;
    return since ? callTime(this.now() - (this.ahead() ?? 0) - since) : undefined;
  });

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 420 }] });
    if (!this.app.inlineApp) this.takeWords();
  }

  /** Whoever has chosen a status goes on to say why. */
  private takeWords(): void {
    const panel = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const selectInputField = () => {
      const chosen = document.activeElement?.closest('option-select') ?? panel;
      chosen.querySelector('input')?.focus();
    };
    const field = { appRef: this.app, globalPriority: 0, selectInputField };
    inject(DestroyRef).onDestroy(inject(InputSelectableService).register(field));
  }

  protected explain(): void {
    this.app.close();
    void this.tours?.start('Status');
  }

  protected readonly isRedirected = computed(() => !!this.presence()?.phoneStatus?.redirected);

  protected readonly openDevices = () => {
    void this.settings?.open('dialoutDevice');
    this.app.close();
  };

  /** What else the profile keeps stands there, too. */
  protected openRedirects(): void {
    void this.settings?.openProfileOnly('dndKnockRedirect');
    this.app.close();
  }

  protected openTimeline(): void {
    void this.timelines?.openMyTimeline();
    this.app.close();
  }
}
