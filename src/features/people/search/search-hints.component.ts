import { CdkConnectedOverlay, CdkOverlayOrigin } from '@angular/cdk/overlay';
import { Component, computed, inject, signal } from '@angular/core';
import { notificationAreaApp } from '#features/call-screens/contract/apps';
import { OwnAutomaticCallbackRequestsComponent, OwnCallbacks } from '#features/call-screens/shared/callbacks';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { OsIntegrationService } from '#host/contract/os-integration';
import { LayoutManager } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { CountPipe } from '#ui/widgets/count';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';

const notificationsId = 'app.notification';

/** What whoever wants to call should know first: callbacks that are still to come, and why nothing may be heard. */
@Component({
  selector: 'search-hints',
  imports: [
    CdkConnectedOverlay,
    CdkOverlayOrigin,
    OwnAutomaticCallbackRequestsComponent,
    CountPipe,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { class: 'line' },
  template: `
    @if (callbackCount(); as count) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        cdkOverlayOrigin
        #origin="cdkOverlayOrigin"
        [attr.aria-expanded]="open()"
        [text-tooltip]="'global-search.automaticCallbackRequest' | translate: count"
        (click)="open.set(!open())"
      >
        <i class="icon icon-clock" aria-hidden="true"></i>
      </button>
      <ng-template
        cdkConnectedOverlay
        [cdkConnectedOverlayOrigin]="origin"
        [cdkConnectedOverlayOpen]="open()"
        (overlayOutsideClick)="open.set(false)"
        (detach)="open.set(false)"
      >
        <div class="popup callbacks"><own-automatic-callback-requests /></div>
      </ng-template>
    }
    @if (!isDesktop) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [attr.aria-pressed]="notificationsOpen()"
        [text-tooltip]="notificationCount() ? ('global-search.notificationCount.new' | translate: notificationCount()) : ('global-search.notificationCount' | translate)"
        (click)="openNotificationsApp()"
      >
        <i class="icon icon-bell" aria-hidden="true"></i>
        @if (notificationCount(); as count) { <span class="count" aria-hidden="true">{{ count | count }}</span> }
      </button>
    }
    @if (osDnd()) {
      <i class="icon icon-bell-off" role="img" tabindex="0" [text-tooltip]="'global-search.os-DND' | translate"></i>
    }
    @if (noAudio()) {
      <i class="icon icon-mic-off" role="img" tabindex="0" [text-tooltip]="'global-search.noAudio' | translate"></i>
    }
  `,
  styles: '.callbacks { width: 22rem; padding: var(--space-2); }',
})
export class SearchHintsComponent {
  protected readonly open = signal(false);
  protected readonly callbackCount = inject(OwnCallbacks).count;

  private readonly layout = inject(LayoutManager);
  /** There, notifications have a window of their own. */
  protected readonly isDesktop = DesktopShellFlags.desktopHost;
  private readonly displayed = displayedHere();
  protected readonly notificationCount = computed(() => this.displayed().notifications.length);
  protected readonly notificationsOpen = computed(() => !!this.layout.getAppRef(notificationsId));

  protected openNotificationsApp(): void {
    if (!this.layout.remove(notificationsId))
      void this.layout.openApp('RightBar', notificationsId, notificationAreaApp);
  }

  private readonly system = inject(OsIntegrationService, { optional: true });
  protected readonly osDnd = this.system ? dataEventToSignal(this.system.osDoNotDisturbMode) : signal(false);

  private readonly calls = inject(CallControlSettingsService);
  private readonly device = dataEventToSignal(this.calls.callDeviceSettings);
  private readonly devices = dataEventToSignal(this.calls.availableAudioDevices);
  private readonly enumerated = dataEventToSignal(this.calls.webRtcInputDevicesEnumerated);
  /** Matters only to those who call with this computer. */
  protected readonly noAudio = computed(
    () => this.device()?.type === 'WebRTC' && !!this.enumerated() && !this.devices()?.audioInputs.length,
  );
}
