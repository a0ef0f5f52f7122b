import { Component, computed, inject, input } from '@angular/core';
import { PresenceService } from '#features/people/contract/presence';
import { TranslateService } from '#foundation/contract/texts';
import { latestOf } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';

/** Whether a phone has registered with the server, and as what. */
@Component({
  selector: 'device-status',
  imports: [TooltipDirective],
  template: `
    @if (status()) {
      <span
        [class]="'presence ' + (status() === 'Online' ? 'presence-online' : 'presence-offline')"
        role="img"
        [text-tooltip]="text()"
      ></span>
    }
  `,
})
export class DeviceStatusComponent {
  readonly deviceId = input.required<number>();

  private readonly presences = inject(PresenceService);
  private readonly texts = inject(TranslateService);
  private readonly presence = latestOf(() => this.presences.observeDevicePresence(0, this.deviceId()));
  protected readonly status = computed(() => this.presence()?.phoneStatus?.status);
  protected readonly text = computed(() => {
    const programs = this.presence()?.phoneStatus?.details?.flatMap(({ userAgent }) => userAgent || []) ?? [];
    return [this.texts.getTranslation(`DeviceConnectionStatus.${this.status()}`), ...programs].join(', ');
  });
}
