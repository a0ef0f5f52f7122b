import type { ISettableDataEvent } from '#foundation/contract/events';
import { describeService, settableDataEvent } from '#foundation/contract/messaging';

/** Where the user comes from, or what else brings the calls onto the screen. */
export type ActiveCallsOpenSource =
  | 'BottomBarArea'
  | 'DesktopNotification'
  | 'NotificationAppSelectCall'
  | 'OpenOnEmpty'
  | 'QuickbarButton'
  | 'NavigationOpenTabClick'
  | 'ActiveCallListTabSwitch'
  | 'MobileNativeOpenTrigger'
  | 'CallBannerClick'
  | 'NativeAppToForeground'
  | 'RemoteCallInitiated'
  | 'ActiveCallTabOpensCallWindow'
  | 'AvatarClick'
  | 'ActiveCallControlsApp'
  | 'EmbeddedNoCenter';

/** The app that shows the calls as a tab of a main window. */
export const activeCallsApp = 'ActiveCallsApp';

/** Brings the running calls onto the screen: in their own window, or as a tab. */
export abstract class OpenActiveCallsService {
  /** True when the calls have a tab in this window now. */
  abstract openActiveCalls(source: ActiveCallsOpenSource, reason?: string): boolean;
  abstract readonly isCallWindowOpen: boolean;
  abstract readonly isTqWindowOpen: boolean;
}

/** The call that the user wants to see large, whichever window shows it. */
export abstract class PickedCall {
  abstract readonly callId: ISettableDataEvent<string>;
}

export const pickedCallDescription = describeService(PickedCall, 'pickedCall', {
  callId: settableDataEvent(),
});
