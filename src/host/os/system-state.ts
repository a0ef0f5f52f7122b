import type { Clock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { ExternalAppConfig } from '../contract/external-app-config';
import type { HostSettings } from '../contract/host-settings';
import type { OsIdleState } from '../contract/os-integration';
import { IntervalStateChecker } from './interval-state-checker';
import type { NotificationState } from './notification-state';

const idleMsecs = 300_000;
const extendedIdleMsecs = 3_600_000;

const settingOf = {
  NotPresent: 'dndOnNotPresent',
  Busy: 'dndOnBusy',
  PresentationMode: 'dndOnPresentationMode',
  QuietHours: 'dndOnQuietHours',
} as const;

export interface SystemStateSources {
  readonly idleSeconds: () => number;
  readonly notificationState: (() => Promise<NotificationState>) | undefined;
  readonly clock: Clock;
}

/** Whether somebody sits at the computer, and wants to be left alone. */
export class SystemState {
  readonly osIdleState = new DataEventDispatcher<OsIdleState>('Active');
  readonly osDoNotDisturbMode = new DataEventDispatcher(false);
  private readonly idle: IntervalStateChecker<OsIdleState>;
  private readonly notifications?: IntervalStateChecker<NotificationState>;
  private readonly state = new DataEventDispatcher<NotificationState>('Accepts');

  private settings: HostSettings = {};
  private config: ExternalAppConfig = {};
  private locked = false;

  constructor({ idleSeconds, notificationState, clock }: SystemStateSources) {
    const idle = async () => this.idleStateAfter(idleSeconds() * 1000);
    this.idle = new IntervalStateChecker(this.osIdleState, 'Active', idle, clock);
    if (notificationState) {
      this.notifications = new IntervalStateChecker(this.state, 'Accepts', notificationState, clock);
    }
    this.state.on(() => this.refreshDnd());
  }

  get osIdleTimeoutMsecsDefault(): number {
    return atLeastZero(this.config.osIdleTimeoutMsecs) ?? idleMsecs;
  }

  get osExtendedIdleTimeoutMsecsDefault(): number {
    return atLeastZero(this.config.osExtendedIdleTimeoutMsecs) ?? extendedIdleMsecs;
  }

  configure(settings: HostSettings, config: ExternalAppConfig): void {
    this.settings = settings;
    this.config = config;
    this.refreshDnd();
  }

  lock(locked: boolean): void {
    this.locked = locked;
    this.osIdleState.triggerIfChanged(locked ? 'Locked' : 'Active');
  }

  destroy(): void {
    this.idle.destroy();
    this.notifications?.destroy();
  }

  private idleStateAfter(msecs: number): OsIdleState {
    const { osIdleTimeoutMsecs, osExtendedIdleTimeoutMsecs } = this.settings;
    if (this.locked) return 'Locked';
    if (msecs >= (osExtendedIdleTimeoutMsecs ?? this.osExtendedIdleTimeoutMsecsDefault))
      return 'ExtendedIdle';
    return msecs >= (osIdleTimeoutMsecs ?? this.osIdleTimeoutMsecsDefault) ? 'Idle' : 'Active';
  }

  private refreshDnd(): void {
    const { value = 'Accepts' } = this.state;
    this.osDoNotDisturbMode.triggerIfChanged(
      value !== 'Accepts' && this.settings[settingOf[value]] !== false,
    );
  }
}

const atLeastZero = (msecs: number | undefined) => (msecs !== undefined && msecs >= 0 ? msecs : undefined);
