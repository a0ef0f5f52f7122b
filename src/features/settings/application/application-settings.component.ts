import { Component, computed, inject, signal } from '@angular/core';
import { openDocumentation } from '#features/documentation/contract/documentation-app';
import { DocuPageId } from '#features/documentation/contract/pages';
import { PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import type { ConfiguredCommand } from '#host/contract/external-app-config';
import { OsIntegrationService } from '#host/contract/os-integration';
import { LayoutManager } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { osIntegrationSettings as settings } from '../contract/os-integration-settings';
import { OwnWindowComponent } from '../desktop/own-window.component';
import { AutostartSettingComponent } from '../shared/autostart-setting.component';
import { bindStored } from '../shared/binding';
import { followExternalConfig } from '../shared/external-config';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

const log = getLogger('DesktopSettings');

/** How the desktop application starts, which windows it opens, and what it does for other programs. */
@Component({
  selector: 'application-settings',
  imports: [AutostartSettingComponent, OwnWindowComponent, SettingSwitchComponent, TranslatePipe],
  template: `
    <autostart-setting />
    <setting-switch
      label="settings.openTqWindowOnOnline"
      hint="settings.openTqWindowOnOnline.hint"
      [binding]="openAtStart"
      [disabled]="!!config()?.stayInBackground"
    />
    <setting-switch label="settings.tqWindowAlwaysOnTop" [binding]="onTop" />
    @if (rights()?.has('AccessVoipQueues')) { <own-window-settings name="dashboard" /> }
    @if (!linux) {
      <setting-switch label="settings.telHandler" hint="settings.telHandler.hint" [binding]="telHandler" />
      @if (isIncomplete()) {
        <button class="btn btn-quiet" type="button" (click)="explainTelHandler()">
          {{ 'settings.telHandler.incomplete' | translate }}
        </button>
      }
      <setting-switch label="settings.customSchemeHandler" [binding]="ownLinks" />
    }
    @for (command of commands(); track command.label) {
      <setting-switch [label]="command.label" [binding]="command.binding" />
    }
  `,
})
export class ApplicationSettingsComponent {
  protected readonly linux = PlatformInfo.isLinux();
  protected readonly config = followExternalConfig();
  protected readonly rights = dataEventToSignal(inject(RightsService).onRights);

  protected readonly openAtStart = bindStored(settings.openTqWindowOnOnline);
  protected readonly onTop = bindStored(settings.tqWindowAlwaysOnTop);
  protected readonly telHandler = bindStored(settings.telHandler);
  protected readonly ownLinks = bindStored(settings.customSchemeHandler);

  private readonly allCalls = bindStored(settings.executeFileOnAllCallsEnabled);
  private readonly ownCalls = bindStored(settings.executeFileOnOwnCallsEnabled);
  private readonly accepted = bindStored(settings.executeFileOnOwnCallsAcceptedEnabled);
  private readonly ended = bindStored(settings.executeFileOnOwnCallsEndedEnabled);

  /** Those that there are. */
  protected readonly commands = computed(() => {
    const config = this.config();
    const command = (configured: ConfiguredCommand | undefined, name: string, binding: typeof this.ended) =>
      configured?.executable ? [{ label: `settings.executeFile.${name}`, binding }] : [];
    return [
      ...command(config?.executeFileOnIncomingAllCalls, 'allCalls', this.allCalls),
      ...command(config?.executeFileOnIncomingOwnCalls, 'ownCalls', this.ownCalls),
      ...command(config?.executeFileOnOwnCallsAccepted, 'accepted', this.accepted),
      ...command(config?.executeFileOnOwnCallsEnded, 'ended', this.ended),
    ];
  });

  /** Windows lets only the user decide which program gets telephone links. */
  protected readonly isIncomplete = computed(
    () => PlatformInfo.isWindows() && !!this.telHandler.value() && this.isHandler() === false,
  );
  private readonly isHandler = signal<boolean | undefined>(undefined);
  private readonly layout = inject(LayoutManager);

  constructor() {
    const host = inject(OsIntegrationService, { optional: true });
    host?.isTelephonyHandler().then(
      (is) => this.isHandler.set(is),
      (error) => log.reason('Who gets telephone links', error)(),
    );
  }

  protected explainTelHandler(): void {
    void openDocumentation(this.layout, DocuPageId.INSTALLATION_WIN);
  }
}
