import { Component, computed, inject, input, linkedSignal, signal, type WritableSignal } from '@angular/core';
import { type Device, SipPhone } from '#api/messages/devices';
import type { RouteSettings } from '#api/messages/routes';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { writtenMessage } from '#features/people/contract/status-messages';
import { PhoneNumberDisplayComponent } from '#features/people/shared/phone-number.component';
import { RouteStatusIndicatorComponent } from '#features/people/shared/route-status.component';
import { createSearchMatchers, toggled } from '#foundation/contract/helpers';
import { TranslateService } from '#foundation/contract/texts';
import { injectRequest } from '#ui/frame/shared/request';
import { FoldComponent } from '#ui/widgets/fold';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { SettingsPage } from '../contract/settings-app';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest, type SettingBinding } from '../shared/binding';
import { type DndChange, type DndState, knockFailed, updateOf, updatesOfLines } from '../shared/dnd-changes';
import { isFaxLine } from '../shared/quiet-lines';
import { determineRedirectTypeByTarget } from '../shared/redirects';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';
import { SettingTextComponent } from '../shared/setting-text.component';
import { telephonyOf } from '../shared/telephony-of';
import { UnsavedSettings } from '../shared/unsaved-settings';
import { DeviceStatusComponent } from './device-status.component';
import { DndSwitchesComponent } from './dnd-switches.component';
import { ownMessages } from './own-messages';
import { RouteRedirectionComponent } from './route-redirection.component';

function matchesLine({ route, message }: RouteSettings, term: string): boolean {
  const { name, sortName, comment, internalNumber, preferredIdentity } = route ?? {};
  const texts = [name, sortName, comment, internalNumber, preferredIdentity, message];
  const known = texts.filter((text) => text !== undefined);
  return !term || createSearchMatchers(term).some((matches) => matches(known));
}

const isAlike = (one: DndState, other: DndState) =>
  one.dnd === other.dnd && one.busyWhileTalking === other.busyWhileTalking;

/** Who may disturb the user, on which line, and where all others go. */
@Component({
  selector: 'dnd-knock-settings',
  imports: [
    DeviceStatusComponent,
    DndSwitchesComponent,
    FoldComponent,
    PhoneNumberDisplayComponent,
    RouteRedirectionComponent,
    RouteStatusIndicatorComponent,
    SettingComponent,
    SettingSwitchComponent,
    SettingTextComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  template: `
    @if (lines().length) {
      <setting-switch label="settings.dnd" hint="settings.dnd.hint" [binding]="dnd" [disabled]="fixed()" />
      <setting-text
        label="settings.dnd.message"
        hint="settings.dnd.message.hint"
        placeholder="profile.placeholder.dnd"
        [binding]="message"
        [disabled]="fixed()"
      />
      <setting-switch label="settings.knock" hint="settings.knock.hint" [binding]="knock" [disabled]="fixed()" />
    }
    @for (line of lines(); track line.routeId) {
      <div class="setting line-settings" [hidden]="!found().includes(line)">
        <div class="line">
          <route-status-indicator [routeId]="line.routeId" />
          <strong class="cut">{{ nameOf(line) }}</strong>
          @if (line.route?.internalNumber || line.route?.preferredIdentity; as number) {
            <phone-number [value]="number" [icon]="false" />
          }
          @if (line.deviceSettings?.length) {
            <button
              class="btn btn-icon btn-quiet"
              type="button"
              [class.tone-accent]="hasMismatchedDevices(line)"
              [attr.aria-expanded]="openDevices().includes(line.routeId)"
              [text-tooltip]="'settings.dnd.devices' | translate"
              (click)="toggle(openDevices, line)"
            >
              <i [class]="'icon icon-chevron-' + (openDevices().includes(line.routeId) ? 'down' : 'right')" aria-hidden="true"></i>
            </button>
          }
          <span class="grow"></span>
          <dnd-switches [personId]="personId()" [line]="line" [name]="nameOf(line)" [disabled]="fixed()" />
        </div>
        @if (line.redirectSettingAllowed) {
          @let isOpen = openRedirects().includes(line.routeId);
          <button type="button" ui-fold [open]="isOpen" (click)="toggle(openRedirects, line)">
            {{ 'manage-dnd-knock-redirect.options' | translate }}
          </button>
          @if (line.route) {
            <route-redirection
              [hidden]="!isOpen"
              [route]="line.route"
              [personId]="personId()"
              (refused)="isOpen || toggle(openRedirects, line)"
            />
          }
        }
        @if (openDevices().includes(line.routeId)) {
          @for (device of line.deviceSettings; track device.deviceId) {
            <div class="line device">
              @if (registers(device.deviceId)) { <device-status [deviceId]="device.deviceId" /> }
              <span class="grow cut">{{ nameOfDevice(device.deviceId) }}</span>
              <dnd-switches
                [personId]="personId()"
                [line]="line"
                [device]="device"
                [name]="nameOfDevice(device.deviceId)"
                [disabled]="fixed()"
              />
            </div>
          }
        }
      </div>
    } @empty {
      @if (info()) { <p class="setting muted">{{ 'manage-dnd-knock-redirect.none' | translate }}</p> }
    }
    @if (page && info()?.statusModified && profile()?.id && !unsaved.of(personId()).length) {
      <ui-setting label="settings.profile.holds" [note]="'settings.profile.holds.question' | translate: profile()?.name">
        <button class="btn" type="button" [disabled]="request.running()" [attr.aria-busy]="request.running()" (click)="saveInProfile()">
          {{ 'settings.profile.holds.save' | translate }}
        </button>
      </ui-setting>
    }
    @if (faxLines().length) {
      <button class="btn btn-quiet flush" type="button" (click)="showsFaxes.set(!showsFaxes())">
        {{ (showsFaxes() ? 'settings.dnd.hideFaxes' : 'settings.dnd.showFaxes') | translate }}
      </button>
    }
  `,
  styles: `
    .line-settings:not([hidden]) { display: grid; }
    [ui-fold] { justify-self: start; padding: var(--space-1) 0; color: var(--accent); font: inherit; }
    :is(.line-settings, route-redirection)[hidden] { display: none; }
    .line-settings > .line, .device { flex-wrap: wrap; }
    .device { padding-top: var(--space-2); }
    .device > .cut { min-width: 8rem; }
  `,
})
export class DndKnockSettingsComponent {
  /** 0 for the user. */
  readonly personId = input(0);

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly settings = inject(CallControlSettingsService);
  private readonly texts = inject(TranslateService);
  protected readonly info = telephonyOf(this.personId);
  private readonly messageFor = ownMessages(this.personId);
  private readonly all = computed(() => this.info()?.routeSettings ?? []);
  protected readonly page = inject(SettingsPage, { optional: true });
  protected readonly profile = computed(() =>
    this.info()?.profiles?.find(({ id }) => id === this.info()?.selectedProfileId),
  );
  protected readonly unsaved = inject(UnsavedSettings);
  protected readonly request = injectRequest();
  /** Few people care who may disturb their fax. */
  protected readonly faxLines = computed(() => this.all().filter((line) => isFaxLine(line, this.info()!)));
  protected readonly showsFaxes = signal(false);
  protected readonly lines = computed(() =>
    this.showsFaxes() ? this.all() : this.all().filter((line) => !this.faxLines().includes(line)),
  );
  /** The others are hidden, not gone, as the next word may be theirs. */
  protected readonly found = computed(() => {
    const found = this.lines().filter((line) => matchesLine(line, this.page?.searchTerm() ?? ''));
    // The word may stand in a heading, and then means all of them.
    return found.length ? found : this.lines();
  });
  protected readonly openDevices = signal<readonly number[]>([]);
  /** Redirections are easily forgotten; and whoever looks at the profile alone has come for them. */
  protected readonly openRedirects = linkedSignal<
    { readonly lines: readonly RouteSettings[]; readonly asked?: { readonly profileOnly: boolean } },
    readonly number[]
  >({
    source: () => ({ lines: this.all(), asked: this.page?.opened() }),
    computation: ({ lines, asked }, before) => {
      if (before?.source.lines.length && before.source.asked === asked) return before.value;
      const isOpen = ({ route, routeId }: RouteSettings) =>
        (route && determineRedirectTypeByTarget(route).size > 0) ||
        (asked?.profileOnly && routeId === this.info()?.activeRouteId);
      return [...(before?.value ?? []), ...lines.filter(isOpen).map(({ routeId }) => routeId)];
    },
  });
  protected readonly fixed = computed(() => !this.info()?.editProfilesAllowed);

  protected readonly dnd = this.bind(
    (state) => state.dnd,
    // What was written a moment ago is the message already.
    (dnd, now) => ({ dnd, message: now.dnd === dnd ? undefined : this.messageFor(dnd) }),
  );
  protected readonly knock = this.bind(
    (state) => !state.busyWhileTalking,
    (knock) => ({ knock }),
    knockFailed,
  );
  /** Who writes why they don't want to be disturbed, doesn't want to be; who deletes it has changed nothing else. */
  protected readonly message = bindRequest<string>(
    computed(() => {
      const { dnd, message = '' } = this.info() ?? {};
      return writtenMessage(dnd ? message : this.messageFor(true)) ?? '';
    }),
    (message) =>
      message || this.info()?.dnd
        ? this.change(() => ({ dnd: true, message }))
        : this.settings.updateSettings({ dndMessage: '' }),
    { errorKey: 'profile.routing.dnd.failed' },
  );

  /** A change holds at once, but only until another profile is chosen. */
  protected async saveInProfile(): Promise<void> {
    const { id = 0, originalId } = this.profile() ?? {};
    await this.request.run(async () => {
      const change = { saveType: 'SaveExisting' } as const;
      const answer = await this.updates.saveProfile(this.personId(), originalId || id, change);
      if (!answer.success) throw answer;
    }, 'settings.profile.failed');
  }

  protected toggle(open: WritableSignal<readonly number[]>, { routeId }: RouteSettings): void {
    open.update((ids) => toggled(ids, routeId));
  }

  protected hasMismatchedDevices(line: RouteSettings): boolean {
    return !!line.deviceSettings?.some((device) => !isAlike(device, line));
  }

  protected nameOf({ route }: RouteSettings): string {
    return route?.name || this.texts.getTranslation('settings.line');
  }

  protected nameOfDevice(deviceId: number): string {
    return this.deviceOf(deviceId)?.name || String(deviceId);
  }

  /** A number outside can always be called. */
  protected registers(deviceId: number): boolean {
    return this.deviceOf(deviceId) instanceof SipPhone;
  }

  private deviceOf(deviceId: number): Device | undefined {
    const { devices = [], groupDevices = [] } = this.info() ?? {};
    return [...devices, ...groupDevices].find(({ id }) => id === deviceId);
  }

  private bind(
    read: (state: DndState) => boolean,
    change: (on: boolean, now: DndState) => DndChange,
    errorKey = 'profile.routing.dnd.failed',
  ): SettingBinding<boolean> {
    const stored = computed(() => {
      const info = this.info();
      return info && read(info);
    });
    return bindRequest(stored, (on) => this.change((now) => change(on, now), errorKey), { errorKey });
  }

  private change(changeOf: (now: DndState) => DndChange, errorKey?: string): Promise<void> {
    const updatesFor = (now: VoipSettingsInfoResponse) => {
      const change = changeOf(now);
      return { global: updateOf(now, change), lines: updatesOfLines(now.routeSettings ?? [], change) };
    };
    return this.updates.setDnd(this.personId(), updatesFor, errorKey);
  }
}
