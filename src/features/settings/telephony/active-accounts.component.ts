import { Component, computed, inject } from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { getWebRtcSipPhones } from '#features/calls/shared/own-phones';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { bindRequest } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';

const inPhoneShell = MobileNativeHelper.mobileNative;

/** Which of the user's phones this client is; it takes their calls. */
@Component({
  selector: 'active-accounts',
  imports: [SettingComponent, TooltipDirective, TranslatePipe],
  template: `
    @for (phone of phones(); track phone.id) {
      <ui-setting [text]="phone.name || phone.id.toString()" [note]="phone.account">
        @if (phones().length > 1) {
          <button
            class="btn btn-icon btn-quiet"
            type="button"
            [text-tooltip]="(isOnly(phone.id) ? 'settings.logins.all' : 'settings.logins.only') | translate"
            (click)="enableOneOrAll(phone.id)"
          >
            <i class="icon icon-deskphone" aria-hidden="true"></i>
          </button>
        }
        <input
          #box
          class="switch"
          type="checkbox"
          role="switch"
          [attr.aria-label]="phone.name || phone.id.toString()"
          [checked]="inUse().includes(phone.id)"
          [disabled]="chosen.processing() || isOnly(phone.id)"
          (change)="toggle(phone.id, box.checked)"
        />
      </ui-setting>
    }
    @if (hasMarked()) {
      <ui-setting label="settings.logins.usual" hint="settings.logins.usual.hint" [problem]="chosen.problem?.()">
        <button class="btn" type="button" [disabled]="!chosen.value()?.length" (click)="chosen.set([])">
          {{ 'settings.logins.reset' | translate }}
        </button>
      </ui-setting>
    }
  `,
})
export class ActiveAccountsComponent {
  private readonly settings = inject(CallControlSettingsService);
  private readonly available = dataEventToSignal(this.settings.availableCallDeviceSettings);
  private readonly persisted = dataEventToSignal(this.settings.callControlSettings);

  protected readonly phones = computed(() => this.available()?.webRtcSipPhones ?? []);
  /** Administrators have marked some for this application. */
  protected readonly hasMarked = computed(() =>
    this.phones().some(({ appDevice, mobileAppDevice }) => appDevice || (inPhoneShell && mobileAppDevice)),
  );
  protected readonly chosen = bindRequest<readonly number[]>(
    computed(() => this.persisted()?.webRtcRegisteredSipPhoneIds ?? []),
    (ids) => this.settings.updateSettings({ webRtcRegisteredSipPhoneIds: ids }),
  );
  protected readonly inUse = computed(() => {
    const phones = this.phones();
    const webRtcEnabledSipPhones = phones.filter(({ id }) => this.chosen.value()?.includes(id));
    const settings = { webRtcEnabledSipPhones };
    const used = getWebRtcSipPhones(settings, { webRtcSipPhones: phones }, { phoneShell: inPhoneShell });
    return used.map(({ id }) => id);
  });

  /** The last one stays, as an empty choice would mean the usual ones. */
  protected isOnly(id: number): boolean {
    return this.inUse().length === 1 && this.inUse().includes(id);
  }

  /** From one phone to all and back, without a click for each. */
  protected enableOneOrAll(id: number): void {
    void this.chosen.set(this.isOnly(id) ? this.phones().map((phone) => phone.id) : [id]);
  }

  protected toggle(id: number, isWanted: boolean): void {
    const others = this.inUse().filter((other) => other !== id);
    void this.chosen.set(isWanted ? [...others, id] : others);
  }
}
