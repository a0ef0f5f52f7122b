import { hasCamera, hasScreen, type MediaStreamType } from '#features/webrtc/contract/media';
import type { CallDeviceSettings, CallMode } from '../contract/call-control-settings';
import type { ActiveCallsOpenSource } from '../contract/open-active-calls';
import type { ObservedCalls } from './observe-calls';

/** For which calls the screen opens by itself. */
export interface OpeningRules {
  readonly mode: Exclude<CallMode, 'Auto'>;
  /** Also while a call rings that this client can take. */
  readonly ringing: boolean;
}

export interface OpeningSurroundings {
  readonly simpleUi: boolean;
  readonly smallLayout: boolean;
  /** Shown inside somebody else's page. */
  readonly embedded: boolean;
}

export function getOpenForCallMode(
  settings: CallDeviceSettings,
  { simpleUi, smallLayout, embedded }: OpeningSurroundings,
): OpeningRules {
  if (simpleUi) return { mode: 'WebRtc', ringing: false };
  const mode = smallLayout ? settings.openActiveCallsForCallsOnSmall : settings.openActiveCallsForCalls;
  const ringing = smallLayout ? settings.openActiveCallsRingingOnSmall : settings.openActiveCallsRinging;
  // Whoever talks on another device has no other picture of the call.
  const automatic = embedded || settings.type !== 'WebRTC' ? 'All' : 'WebRtc';
  return { mode: mode === 'Auto' ? automatic : mode, ringing };
}

export interface Opening {
  readonly reason: string;
  /** A picture has begun, which deserves the call window. */
  readonly visualChange: boolean;
}

const isVisual = (type: MediaStreamType | undefined) => hasCamera(type) || hasScreen(type);

const hasMedia = ({ localStreamType, remoteStreamType }: ObservedCalls) =>
  !!localStreamType || !!remoteStreamType;

export const isTalkBegun = (before: ObservedCalls, now: ObservedCalls) =>
  hasMedia(now) && now.userMediaConsumerId !== before.userMediaConsumerId;

/** Whether a change is worth bringing the calls onto the screen, where they may be already. */
export function decideOpening(
  before: ObservedCalls,
  now: ObservedCalls,
  { mode, ringing }: OpeningRules,
  isShown: boolean,
): Opening | undefined {
  const visualChange =
    (now.localStreamType !== before.localStreamType && isVisual(now.localStreamType)) ||
    (now.remoteStreamType !== before.remoteStreamType && isVisual(now.remoteStreamType));
  if (isShown && !visualChange) return undefined;

  if (isRingingChanged(before, now)) {
    if (now.ringingWebRtc && ringing) return { reason: 'ringing webrtc call', visualChange: false };
    if (now.ringingNonWebRtc && mode === 'All')
      return { reason: 'ringing non webrtc call', visualChange: false };
  }

  const begins = visualChange || isTalkBegun(before, now);
  const isWanted =
    mode === 'All' ||
    (mode === 'VideoScreen' && (isVisual(now.localStreamType) || isVisual(now.remoteStreamType))) ||
    (mode === 'WebRtc' && hasMedia(now)) ||
    (ringing && now.ringingWebRtc);
  if (mode === 'None' || !begins || !isWanted) return undefined;
  return { reason: 'call with local stream changed', visualChange };
}

export const isRingingChanged = (before: ObservedCalls, now: ObservedCalls) =>
  now.ringingWebRtc !== before.ringingWebRtc || now.ringingNonWebRtc !== before.ringingNonWebRtc;

/** `Preferred` is the window, unless the user wants a tab. */
export type OpeningPlace = 'Tab' | 'Window' | 'Preferred';

interface SourceRule {
  readonly place: OpeningPlace;
  readonly reason: string;
  readonly automatic?: boolean;
  readonly onlyIn?: 'Browser';
  readonly onlyForMode?: CallMode;
}

export const sourceRules: Readonly<Record<ActiveCallsOpenSource, SourceRule>> = {
  NavigationOpenTabClick: { place: 'Tab', reason: 'Navigation click' },
  ActiveCallListTabSwitch: { place: 'Tab', reason: 'Active call list tab switch' },
  MobileNativeOpenTrigger: { place: 'Tab', reason: 'Mobile native open trigger' },
  NativeAppToForeground: { place: 'Tab', reason: 'Native App to foreground with active call' },
  EmbeddedNoCenter: { place: 'Tab', reason: 'Embedded without center' },
  OpenOnEmpty: { place: 'Tab', reason: 'Empty center with active call(s)', onlyIn: 'Browser' },
  QuickbarButton: { place: 'Window', reason: 'quickbar active calls click' },
  ActiveCallTabOpensCallWindow: {
    place: 'Window',
    reason: "User clicked 'open call window' in active call tab",
  },
  NotificationAppSelectCall: { place: 'Preferred', reason: 'chose call via notification-app' },
  BottomBarArea: { place: 'Preferred', reason: 'bottom area dialpad clicked with open call' },
  CallBannerClick: { place: 'Preferred', reason: 'Call banner click' },
  DesktopNotification: { place: 'Preferred', reason: 'desktop notification clicked' },
  AvatarClick: { place: 'Preferred', reason: 'Open active call via avatar click' },
  ActiveCallControlsApp: { place: 'Preferred', reason: 'Call controls' },
  RemoteCallInitiated: {
    place: 'Preferred',
    reason: 'initiate remote-controlled call',
    automatic: true,
    onlyForMode: 'All',
  },
};
