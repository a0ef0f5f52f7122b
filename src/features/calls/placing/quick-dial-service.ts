import type { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import type { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import type { TeamPhones } from '#features/settings/shared/team-phones';
import type { Clock } from '#foundation/clock';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { type HotkeyService, parseHotkey } from '#ui/frame/contract/hotkeys';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { RightsService } from '#ui/frame/contract/rights';
import type { CallInitiationHelper } from '../contract/call-initiation';
import type { CallControlService } from '../contract/calls';
import { getDialTargetKind, noKeyCode, type QuickDial, QuickdialService } from '../contract/quick-dial';
import type { QuickDialNumbers } from './quick-dial-numbers';

const log = getLogger('QuickdialService');

/** A key that is held down books once. */
const teamPauseMsecs = 1000;

export interface QuickDialSurroundings {
  readonly rights: Pick<RightsService, 'onUser'>;
  readonly hotkeys: Pick<HotkeyService, 'register' | 'isRegistered'>;
  readonly numbers: QuickDialNumbers;
  readonly initiation: Pick<CallInitiationHelper, 'call'>;
  readonly calls: Pick<
    CallControlService,
    'ownActiveCalls' | 'forwardCall' | 'callForwardSettings' | 'silentEmergencyCall'
  >;
  readonly voipSettings: Pick<VoipSettingsInfoService, 'voipSettingsInfo'>;
  readonly updates: Pick<VoipSettingsUpdateService, 'updateTeamDevices'>;
  readonly phones: Pick<TeamPhones, 'toJoin' | 'leave'>;
  nameOfTeam(teamId: number): string;
  readonly notifications: Pick<
    NotificationService,
    'publishError' | 'publishWarn' | 'publishInfo' | 'remove'
  >;
  readonly clock: Clock;
}

export class QuickdialServiceImpl extends QuickdialService {
  readonly quickdials = new DataEventDispatcher<readonly QuickDial[]>([]);
  private readonly remove: Remover;
  /** What each key code has registered: nothing when somebody else has the key. */
  private readonly keys = new Map<string, Remover | undefined>();
  private lastBooking = Number.NEGATIVE_INFINITY;
  /** By team, the notification that says whether the user is in it. */
  private readonly told = new Map<number, string>();

  constructor(private readonly around: QuickDialSurroundings) {
    super();
    this.remove = around.rights.onUser.on(({ settings }) => {
      this.quickdials.triggerIfChanged(settings?.quickDialKeys ?? []);
      this.registerKeyboardEvents();
    });
  }

  async triggerQuickdial(entry: QuickDial): Promise<void> {
    const { notifications } = this.around;
    try {
      await this.perform(entry);
    } catch (error) {
      notifications.publishError(error, { key: 'quickdial.failed', args: entry.displayName ?? '' });
    }
  }

  async getNumberForQuickdial(entry: QuickDial): Promise<string | undefined> {
    const { numbers } = this.around;
    switch (getDialTargetKind(entry)) {
      case 'DialTargetNumber':
        return entry.targetNumber;
      case 'DialContact':
        return numbers.getContactNumber(entry.contactId!, entry.contactNumberType ?? '');
      case 'DialRoute':
        return numbers.getRouteNumber(entry.routeId!);
      default:
        return undefined;
    }
  }

  destroy(): void {
    this.remove();
    for (const remove of this.keys.values()) remove?.();
  }

  private async perform(entry: QuickDial): Promise<void> {
    const { calls, initiation, notifications } = this.around;
    const kind = getDialTargetKind(entry);
    switch (kind) {
      case 'DialTargetNumber':
      case 'DialContact':
      case 'DialRoute': {
        const number = await this.getNumberForQuickdial(entry);
        const owner = kind === 'DialContact' ? 'contact' : 'route';
        if (number) initiation.call(number);
        else
          notifications.publishWarn([{ key: 'quickdial.noNumber' }, { key: `quickdial.noNumber.${owner}` }]);
        break;
      }
      case 'TeamBooking':
        await this.triggerTeamBooking(entry.teamBookingTeamId!, entry.teamBookingDeviceId ?? 0);
        break;
      case 'Forward':
        await this.triggerForward(entry.forwardCallToTargetNumber!.trim());
        break;
      case 'SilentEmergencyCall':
        await calls.silentEmergencyCall(
          entry.silentEmergencyCallSoundFileId ?? 0,
          entry.silentEmergencyCallTargetNumber ?? '',
          entry.silentEmergencyCallActiveRouteId ?? 0,
        );
        break;
      default:
        log.w("Can't trigger quickdial without knowing whom/what to call")();
    }
  }

  private async triggerTeamBooking(teamId: number, deviceId: number): Promise<void> {
    const { clock, voipSettings, updates, phones, notifications, nameOfTeam } = this.around;
    if (clock.now() - this.lastBooking < teamPauseMsecs) return;
    this.lastBooking = clock.now();
    const { teamInfos = [] } = await voipSettings.voipSettingsInfo.awaitDefined();
    const team = teamInfos.find((one) => one.teamId === teamId);
    const { bookedDevices = [] } = team ?? {};
    const add = !bookedDevices.length;
    // The key may be left over from a former team.
    const toJoin = !team ? [] : deviceId ? [deviceId] : phones.toJoin(0, team);
    if (add && !toJoin.length) {
      notifications.publishWarn([{ key: 'quickdial.team.none', args: nameOfTeam(teamId) }]);
      return;
    }
    // Whoever leaves has a break on all phones.
    if (team && !add) phones.leave(0, team);
    for (const device of add ? toJoin : bookedDevices)
      await updates.updateTeamDevices(0, device, teamId, add);
    // It would say the opposite of the new one.
    notifications.remove(this.told.get(teamId) ?? '');
    const text = { key: `quickdial.team.${add ? 'in' : 'out'}`, args: nameOfTeam(teamId) };
    this.told.set(teamId, notifications.publishInfo([text]));
  }

  private async triggerForward(number: string): Promise<void> {
    const { calls, notifications } = this.around;
    // One that has just ended is still in the list.
    const running = calls.ownActiveCalls.value?.calls.filter(({ status }) => status !== 'Closed') ?? [];
    const [call, ...more] = running;
    if (!call || more.length) {
      const key = call ? 'quickdial.too-many-calls-to-forward' : 'quickdial.no-call-to-forward';
      notifications.publishWarn([{ key }]);
      return;
    }
    const { actionOnBusy: onBusy, forwardBackOnIdleMsec = 0 } = calls.callForwardSettings.value ?? {};
    const options = { onBusy, back: forwardBackOnIdleMsec > 0 };
    try {
      const done = await calls.forwardCall(call, { number }, options);
      if (done) notifications.publishInfo([{ key: 'call.forward.success', args: number }]);
      else notifications.publishError(undefined, { key: 'call.forward.failed', args: number });
    } catch (error) {
      notifications.publishError(error, { key: 'call.forward.failed', args: number });
    }
  }

  private registerKeyboardEvents(): void {
    const entries = (this.quickdials.value ?? []).filter(({ keycode }) => keycode && keycode !== noKeyCode);
    const wanted = new Set(entries.map(({ keycode }) => keycode!));
    for (const [code, remove] of this.keys) {
      if (wanted.has(code)) continue;
      remove?.();
      this.keys.delete(code);
    }
    for (const code of wanted) if (!this.keys.has(code)) this.registerKey(code);
  }

  private registerKey(code: string): void {
    const { hotkeys } = this.around;
    const hotkey = parseHotkey(code);
    if (!hotkey) {
      log.w(`Failed to parse hotkey from ${code}`)();
      return;
    }
    const isTaken = hotkeys.isRegistered(hotkey);
    if (isTaken) log.w(`Can't register quickdial key ${code}, because it is already assigned`)();
    const action = () => {
      const entry = this.quickdials.value?.find(({ keycode }) => keycode === code);
      if (entry) void this.triggerQuickdial(entry);
    };
    this.keys.set(code, isTaken ? undefined : hotkeys.register(code, action));
  }
}
