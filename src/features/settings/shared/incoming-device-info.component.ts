import { Component, computed, inject } from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { StatusAppService } from '#features/chat/contract/own-status';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';

/** Warns users none of whose phones would ring. */
@Component({
  selector: 'incoming-device-info',
  imports: [TranslatePipe],
  template: `
    @if (isUnreachable()) {
      <div class="setting tone-warning" role="status">
        <div class="line">
          <i class="icon icon-warning" aria-hidden="true"></i>
          <span>{{ 'settings.phone.unreachable' | translate }}</span>
        </div>
      </div>
    }
  `,
  styles: '.icon { color: var(--tone); }',
})
export class IncomingDeviceInfoComponent {
  private readonly available = dataEventToSignal(
    inject(CallControlSettingsService).availableCallDeviceSettings,
  );
  private readonly phone = dataEventToSignal(inject(StatusAppService).currentPhoneStatus);
  protected readonly isUnreachable = computed(
    () => ['Offline', 'Unknown'].includes(this.phone() ?? '') && !!this.available()?.sipPhones.length,
  );
}
