import { Component, computed, inject, input } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { type MediaAccess, OsIntegrationService } from '#host/contract/os-integration';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { SettingComponent } from './setting.component';

type Kind = 'Audio' | 'Video' | 'Screen';

/** macOS wants to be asked before a program hears or sees anything; there is nothing to see once it has agreed. */
@Component({
  selector: 'media-access',
  imports: [SettingComponent, TranslatePipe],
  host: { '[class.settings]': 'isMissing()' },
  template: `
    @if (isMissing()) {
      <ui-setting [label]="'settings.access.' + kind()" [hint]="'settings.access.' + kind() + '.hint'">
        <button class="btn" type="button" [disabled]="request.running()" (click)="ask()">
          {{ 'settings.access.ask' | translate }}
        </button>
      </ui-setting>
    }
  `,
})
export class MediaAccessComponent {
  readonly kind = input.required<Kind>();

  private readonly host = inject(OsIntegrationService, { optional: true });
  private readonly states = this.host && {
    Audio: dataEventToSignal(this.host.mediaAccessAudio),
    Video: dataEventToSignal(this.host.mediaAccessVideo),
    Screen: dataEventToSignal(this.host.mediaAccessScreen),
  };
  protected readonly request = injectRequest();
  protected readonly isMissing = computed(
    () => PlatformInfo.isMac() && !!this.states && this.states[this.kind()]() !== 'Granted',
  );

  protected async ask(): Promise<void> {
    const { host } = this;
    if (!host) return;
    const requests: Readonly<Record<Kind, () => Promise<MediaAccess>>> = {
      Audio: () => host.requestMediaAccessAudio(),
      Video: () => host.requestMediaAccessVideo(),
      Screen: () => host.requestMediaAccessScreen(),
    };
    // The system itself says why not.
    await this.request.run(requests[this.kind()], () => {});
  }
}
