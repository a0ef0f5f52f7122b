import { type CallList, ConferenceCallHelper, type Viewer } from '#features/calls/contract/call-model';
import type { CallControlService } from '#features/calls/contract/calls';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import type { AppNotification } from '#ui/frame/contract/notification';
import {
  type Displayed,
  NotificationDisplayService,
  nothingDisplayed,
} from '../contract/notification-display';
import {
  getCallsToDisplay,
  getNotificationsToDisplay,
  maxDisplayNotifications,
  typeEnabled,
} from './selection';
import type { Wishes } from './wishes';

export interface DisplaySources {
  readonly calls: IDataEvent<CallList>;
  readonly forwards: CallControlService['forwards'];
  readonly notifications: IDataEvent<readonly AppNotification[]>;
  readonly viewer: () => Viewer;
  readonly wishes: () => Wishes;
  /** Whatever the wishes are made of. */
  readonly wishesChange: readonly IDataEvent<unknown>[];
  /** What the user sees already, in another place. */
  readonly elsewhere?: IDataEvent<Displayed>;
}

export class NotificationDisplayServiceImpl extends NotificationDisplayService {
  readonly onChange = new DataEventDispatcher<Displayed>(nothingDisplayed);
  private readonly removers: readonly Remover[];

  constructor(private readonly sources: DisplaySources) {
    super();
    const { calls, forwards, notifications, wishesChange, elsewhere } = sources;
    const all = [calls, forwards, notifications, ...wishesChange, ...(elsewhere ? [elsewhere] : [])];
    this.removers = all.map((source) => source.on(() => this.updateNow()));
  }

  updateNow(): void {
    const { sources } = this;
    const there = sources.elsewhere?.value ?? nothingDisplayed;
    const wishes = sources.wishes();
    const back = sources.forwards.value?.filter((forward) => forward.back).map(({ callId }) => callId);
    const own = sources.calls.value?.calls ?? [];
    const calls = getCallsToDisplay(own, wishes, sources.viewer(), back, this.onChange.value?.calls).filter(
      ({ callId }) => !there.calls.some((call) => call.callId === callId),
    );
    const notifications = (sources.notifications.value ?? []).filter(
      (each) => typeEnabled(each, wishes) && !there.notifications.some(({ id }) => id === each.id),
    );
    this.onChange.triggerIfChanged({
      calls,
      conferences: ConferenceCallHelper.filterConferenceCalls(calls),
      notifications: getNotificationsToDisplay(notifications, maxDisplayNotifications - calls.length),
    });
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }
}
