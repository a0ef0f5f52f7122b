import { Component, computed, inject, signal } from '@angular/core';
import { VcardScannerHelper } from '#features/admin-organisation/contract/vcard-scanner';
import { osIntegrationSettings } from '#features/settings/contract/os-integration-settings';
import { bindSetting, bindStored } from '#features/settings/shared/binding';
import { mayUseHotkey, windowHotkeys } from '#features/settings/shared/hotkeys';
import { TranslateService } from '#foundation/contract/texts';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { asLabel } from '#ui/frame/shared/hotkey-label';
import { TranslatePipe } from '#ui/widgets/translate';
import { KeyboardKeyComponent } from '../shared/keyboard-key.component';
import { ExampleComponent } from './example';

const hostKeys = [
  'hotkeyDial',
  'hotkeyAcceptCall',
  'hotkeyHangupCall',
  'hotkeyMuteCall',
  'hotkeySearch',
  'hotkeyVcard',
  'hotkeyExtendBusyReworking',
  'hotkeyEndBusyReworking',
] as const;

interface HotkeySetting {
  readonly name: string;
  readonly binding: { value(): string | undefined };
}

/** Those of the reader, as they are set now. */
@Component({
  selector: 'hotkeys-example',
  imports: [KeyboardKeyComponent, TranslatePipe],
  template: `
    <table>
      <thead>
        <tr><th scope="col">Hotkey</th><th scope="col">{{ 'hotkey.function' | translate }}</th></tr>
      </thead>
      <tbody>
        @for (row of rows(); track row.name) {
          <tr>
            <td>
              @for (key of row.keys; track $index) { <keyboard-key [label]="key" /> }
            </td>
            <td>{{ 'settings.' + row.name | translate }}</td>
          </tr>
        }
      </tbody>
    </table>
  `,
  styles: `
    table { border-collapse: collapse; }
    :is(th, td) { padding: var(--space-1) var(--space-5) var(--space-1) 0; text-align: start; }
    th { color: var(--text-muted); font-size: var(--text-caption); }
  `,
})
export class HotkeysExampleComponent extends ExampleComponent {
  private readonly texts = inject(TranslateService);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  private readonly readsCards = signal(false);
  private readonly ofHost = DesktopShellFlags.desktopHost
    ? hostKeys.map((name) => ({ name, binding: bindStored(osIntegrationSettings[name]) }))
    : [];
  private readonly windowSettings = inject(AppSettingsService).windowHotkeys;
  private readonly ofWindow = windowHotkeys.map((name) => ({
    name,
    binding: bindSetting(this.windowSettings[name]),
  }));

  protected readonly rows = computed(() => {
    const { type } = this.parameters();
    const all: readonly HotkeySetting[] =
      type === 'host' ? this.ofHost : type === 'internal' ? this.ofWindow : [];
    return all
      .filter(({ name }) => name !== 'hotkeyVcard' || this.readsCards())
      .filter(({ name }) => mayUseHotkey(name, (right) => !!this.rights()?.has(right)))
      .map(({ name, binding }) => ({
        name,
        keys: asLabel(binding.value(), this.texts).split(' + ').filter(Boolean),
      }));
  });

  constructor() {
    super();
    if (DesktopShellFlags.desktopHost) void inject(VcardScannerHelper).allowed().then(this.readsCards.set);
  }
}
