import type { CallMediaService } from '#features/webrtc/contract/media';
import { EmbeddedInfo } from '#foundation/contract/client';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { AppWindow } from '#foundation/contract/windows';
import type { ExternalAppConfig } from '#host/contract/external-app-config';
import type { WindowManagementService } from '#host/contract/windows';
import type { AppSettingsService } from '#ui/frame/contract/app-settings';
import type { LayoutManager } from '#ui/frame/contract/layout';
import type { TypeRegistryService } from '#ui/frame/contract/type-registry';
import type { UiModeService } from '#ui/frame/contract/ui-mode';
import type { AudioDeviceConfigService } from '../contract/audio-device-config';
import type { CallControlSettingsService } from '../contract/call-control-settings';
import type { CallControlService } from '../contract/calls';
import {
  type ActiveCallsOpenSource,
  activeCallsApp,
  OpenActiveCallsService,
} from '../contract/open-active-calls';
import {
  decideOpening,
  getOpenForCallMode,
  isRingingChanged,
  isTalkBegun,
  type OpeningRules,
  sourceRules,
} from './decide';
import { determineCurrentState, noCalls } from './observe-calls';
import { showTab } from './show-tab';

const log = getLogger('OpenActiveCallsService');

export interface OpeningServices {
  readonly window: AppWindow;
  readonly layout: LayoutManager;
  readonly types: Pick<TypeRegistryService, 'getAppType'>;
  readonly appSettings: Pick<AppSettingsService, 'preferActiveCallsAsTab'>;
  readonly uiMode: Pick<UiModeService, 'simpleUi'>;
  readonly deviceSettings: Pick<CallControlSettingsService, 'callDeviceSettings'>;
  readonly calls: Pick<CallControlService, 'ringingWebRtc' | 'ringingNonWebRtc' | 'onRemoteCallInitiated'>;
  readonly audioConfigs: Pick<AudioDeviceConfigService, 'repairNoAudioHeadset'>;
  /** Absent in a browser, which has no other windows. */
  readonly windows?: WindowManagementService;
  /** Present in windows that have no tabs themselves. */
  readonly openInMainWindow?: (appId: string) => void;
  /** Whether the window in front, or a card over other programs, shows the talk. */
  readonly isTalkSeen?: () => boolean;
  /** What administrators have settled for this computer. */
  readonly externalConfig?: IDataEvent<ExternalAppConfig>;
  /** Present where the calls run: that window opens them by itself. */
  readonly media?: Pick<CallMediaService, 'allCallMedia'>;
}

export class OpenActiveCallsServiceImpl extends OpenActiveCallsService {
  private readonly removers: readonly Remover[];
  private observed = noCalls;

  constructor(private readonly services: OpeningServices) {
    super();
    const { media, calls } = services;
    const check = () => this.checkState();
    this.removers = media
      ? [
          media.allCallMedia.on(check),
          calls.ringingWebRtc.on(check),
          calls.ringingNonWebRtc.on(check),
          calls.onRemoteCallInitiated.on(() => this.openActiveCalls('RemoteCallInitiated')),
        ]
      : [];
  }

  get isCallWindowOpen(): boolean {
    return !!this.services.windows?.callWindowVisibilityChanged.value;
  }

  get isTqWindowOpen(): boolean {
    return !!this.services.windows?.onTqWindowListChange.value;
  }

  openActiveCalls(source: ActiveCallsOpenSource, more = ''): boolean {
    const { place, reason, automatic, onlyIn, onlyForMode } = sourceRules[source];
    const why = `${reason} ${more}`.trim();
    log.i(`openActiveCalls in window ${this.services.window}: ${why}`)();
    if (onlyIn && onlyIn !== this.services.window) return false;
    if (onlyForMode && onlyForMode !== this.rules?.mode) return false;
    if (place === 'Tab') return this.openActiveCallsInTab();
    return place === 'Window'
      ? this.openActiveCallsForceWindow(true, why)
      : this.openActiveCallsPreferWindow(!automatic, why, false);
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }

  private get rules(): OpeningRules | undefined {
    const { deviceSettings, uiMode, layout, windows } = this.services;
    const settings = deviceSettings.callDeviceSettings.value;
    return (
      settings &&
      getOpenForCallMode(settings, {
        simpleUi: !!uiMode.simpleUi.value,
        smallLayout: !windows && layout.smallLayout(),
        embedded: EmbeddedInfo.embedded,
      })
    );
  }

  private checkState(): void {
    const { media, calls, audioConfigs, layout, externalConfig, windows } = this.services;
    const before = this.observed;
    const now = determineCurrentState(before, media?.allCallMedia.value ?? { callMedia: new Map() }, {
      ringingWebRtc: !!calls.ringingWebRtc.value,
      ringingNonWebRtc: !!calls.ringingNonWebRtc.value,
    });
    this.observed = now;
    if (isRingingChanged(before, now) && now.ringingWebRtc) audioConfigs.repairNoAudioHeadset();

    const { rules } = this;
    const center = layout.centerAppRef()?.appType.name;
    // Who watches over the calls of others must not lose sight of them.
    if (!rules || center === 'CallCenterDashboard') return;
    if (externalConfig?.value?.stayInBackground) return;
    // Until the application has a screen for calls, their cards have to do.
    if (!this.services.types.getAppType(activeCallsApp)) return;
    // Otherwise there would be nothing to hang up with.
    if (isTalkBegun(before, now) && rules.mode !== 'None' && this.services.isTalkSeen?.() === false) {
      this.openActiveCallsForceWindow(false, 'a talk behind other programs');
      return;
    }
    // The window with the calls has nothing else in its center, seen or unseen.
    const isShown = windows ? this.isCallWindowOpen : center === activeCallsApp;
    const opening = decideOpening(before, now, rules, isShown);
    if (opening) this.openActiveCallsPreferWindow(false, opening.reason, opening.visualChange);
  }

  private openActiveCallsPreferWindow(manually: boolean, reason: string, visualChange: boolean): boolean {
    // It may lie behind other windows, and only the user brings it forward.
    if (this.isCallWindowOpen) return manually && this.openActiveCallsForceWindow(manually, reason);
    const prefersTab = !visualChange && this.services.appSettings.preferActiveCallsAsTab.value;
    return prefersTab ? this.openActiveCallsInTab() : this.openActiveCallsForceWindow(manually, reason);
  }

  private openActiveCallsForceWindow(manually: boolean, reason: string): boolean {
    const { windows } = this.services;
    if (!windows) return this.openActiveCallsInTab();
    log.i(`Showing active calls window with reason: ${reason}`)();
    log.reason('Showing the call window', windows.showCallWindow(manually, reason))();
    return false;
  }

  private openActiveCallsInTab(): boolean {
    const { layout, types, openInMainWindow } = this.services;
    if (openInMainWindow) openInMainWindow(activeCallsApp);
    else log.reason('Showing the calls as a tab', showTab(layout, types))();
    return !openInMainWindow;
  }
}
