import { Component, computed, inject, signal } from '@angular/core';
import { VcardScannerHelper } from '#features/admin-organisation/contract/vcard-scanner';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { OsIntegrationService } from '#host/contract/os-integration';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { acceleratorOf } from '#ui/frame/contract/hotkey-text';
import type { Hotkey } from '#ui/frame/contract/hotkeys';
import { RightsService } from '#ui/frame/contract/rights';
import { osIntegrationSettings as settings } from '../contract/os-integration-settings';
import { bindSetting, bindStored } from '../shared/binding';
import { mayUseHotkey, windowHotkeys } from '../shared/hotkeys';
import { SettingSwitchComponent } from '../shared/setting-controls.component';
import { AssignHotkeyComponent } from './assign-hotkey.component';

const everywhere = [
  'hotkeyDial',
  'hotkeySearch',
  'hotkeyVcard',
  'hotkeyAcceptCall',
  'hotkeyHangupCall',
  'hotkeyMuteCall',
  'hotkeyExtendBusyReworking',
  'hotkeyEndBusyReworking',
] as const;

/** Which keys do what, in all programs and in our own windows. */
@Component({
  selector: 'hotkey-settings',
  imports: [AssignHotkeyComponent, SettingSwitchComponent],
  template: `
    @for (entry of offered(); track entry.name) {
      <assign-hotkey
        [label]="'settings.' + entry.name"
        [hint]="entry.global ? 'settings.hotkey.global' : undefined"
        [binding]="entry.binding"
        [taken]="taken()"
        [isFree]="entry.global ? isFree : undefined"
      />
      @if (entry.name === 'hotkeyDial') {
        <setting-switch label="settings.confirmDialout" [binding]="confirm" />
        <setting-switch
          label="settings.normalizeDialout"
          hint="settings.normalizeDialout.hint"
          [binding]="normalize"
        />
      }
    }
  `,
})
export class HotkeySettingsComponent {
  private readonly rights = inject(RightsService);
  private readonly app = inject(AppSettingsService);
  private readonly host = inject(OsIntegrationService, { optional: true });
  protected readonly entries = [
    ...everywhere
      .filter(
        (name) => DesktopShellFlags.desktopHost && mayUseHotkey(name, (right) => this.rights.hasRight(right)),
      )
      .map((name) => ({ name, global: true, binding: bindStored(settings[name]) })),
    ...windowHotkeys.map((name) => ({
      name,
      global: false,
      binding: bindSetting(this.app.windowHotkeys[name]),
    })),
  ];
  /** The server says later than all else whether it reads business cards. */
  private readonly readsCards = signal(false);
  protected readonly offered = computed(() =>
    this.entries.filter(({ name }) => name !== 'hotkeyVcard' || this.readsCards()),
  );
  protected readonly taken = computed(() => this.entries.flatMap(({ binding }) => binding.value() || []));
  protected readonly isFree = async (hotkey: Hotkey) => this.host?.checkHotkey(acceleratorOf(hotkey)) ?? true;
  protected readonly confirm = bindStored(settings.confirmDialout);
  protected readonly normalize = bindStored(settings.normalizeDialout);

  constructor() {
    if (DesktopShellFlags.desktopHost)
      void inject(VcardScannerHelper)
        .allowed()
        .then((may) => this.readsCards.set(may));
  }
}
