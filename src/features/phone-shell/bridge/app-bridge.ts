import type { IEvent, ISettableDataEvent } from '#foundation/contract/events';
import { call, describeService, event, oneWay, settableDataEvent } from '#foundation/contract/messaging';
import type { Insets } from '#ui/frame/contract/view-port';
import type {
  ErrorReportForShell,
  ShellUpload,
  UploadFinished,
  UploadProgressed,
} from '../contract/native-integration';
import { appStatuses, type NativeAppStatus } from '../contract/push-status';
import { flag, listOf, number, oneOf, optional, record, text } from './records';

/** A conversation that the phone offers where people share things. */
export interface RecentContact {
  readonly jid: string;
  readonly name: string;
  readonly room: boolean;
  readonly avatarAttachmentId?: number;
  readonly avatarAttachmentVersion?: number;
  readonly avatarMimeType?: string;
  readonly avatarDataBase64?: string;
  /** In milliseconds. */
  readonly latestMessageAt: number;
  readonly latestMessageByMe: boolean;
}

export interface RecentContacts {
  readonly contacts: readonly RecentContact[];
  readonly ownContact?: RecentContact;
}

export type SwipeDirection = 'Up' | 'Down';

export interface SwipeGesture {
  readonly numFingers: number;
  readonly swipeDirection: SwipeDirection;
}

/** A part of the page over which two fingers change the size of something. */
export interface PinchArea {
  readonly areaId: string;
  readonly zindex: number;
  readonly area: { readonly x: number; readonly y: number; readonly width: number; readonly height: number };
}

export interface PinchGesture {
  readonly areaIds: readonly string[];
  readonly mode: 'Start' | 'Move' | 'End';
  readonly scale: number;
  readonly centerX: number;
  readonly centerY: number;
}

export interface SharedFile {
  readonly name: string;
  readonly mimeType: string;
  readonly size: number;
  /** Where the shell keeps the file, which the page can't read. */
  readonly uploadedUri?: string;
  readonly base64?: string;
}

/** What another app of the phone hands over. */
export interface SharedMedia {
  readonly files: readonly SharedFile[];
  readonly text?: string;
  readonly targetJid?: string;
  readonly room: boolean;
}

export interface ThirdPartyLoginEnd {
  readonly success: boolean;
  readonly aborted: boolean;
}

/** The app around the page: its screen, its keys and what other apps want of it. */
export abstract class AppBridge {
  abstract readonly appStatus: IEvent<NativeAppStatus>;
  /** The server has woken the app to see whether it is still there. */
  abstract readonly pushPingReceived: IEvent;
  abstract readonly onBackPressed: IEvent;
  abstract readonly onOpenAppLink: IEvent<string>;
  abstract readonly onSharedMediaFiles: IEvent<SharedMedia | undefined>;
  abstract readonly openActiveCalls: IEvent;
  abstract readonly onManagedDeployConfigLoaded: IEvent<{ readonly defaultBaseUrl?: string }>;

  abstract readonly safeAreaInsets: IEvent<Required<Insets>>;
  abstract setColorScheme(darkMode: boolean, statusBarColor: string, windowBackgroundColor: string): void;
  abstract setRecentContacts(contacts: RecentContacts): void;

  abstract setAcceptedSwipeGestures(accepted: { readonly swipeGestures: readonly SwipeGesture[] }): void;
  abstract readonly onSwipeGesture: IEvent<SwipeGesture>;
  abstract setAcceptedPinchGestures(accepted: { readonly areas: readonly PinchArea[] }): void;
  abstract readonly onPinchGesture: IEvent<PinchGesture>;

  abstract startFileUpload(upload: ShellUpload): void;
  abstract readonly uploadProgress: IEvent<UploadProgressed>;
  abstract readonly uploadFinished: IEvent<UploadFinished>;

  abstract logout(): Promise<void>;
  abstract openThirdPartyLoginWindow(loginUrl: string): Promise<void>;
  abstract readonly thirdPartyLoginResult: IEvent<ThirdPartyLoginEnd>;
  abstract openErrorReportWindow(report: ErrorReportForShell): Promise<void>;

  /** On the app's icon. */
  abstract setBadgeCount(count: number): void;
  abstract debugAction(action: string): Promise<string>;

  /** Whether calls ring as those of the phone itself. */
  abstract readonly useOsCallIntegration: ISettableDataEvent<boolean>;

  // Only the iOS shell has these, as its pages may not read the clipboard.
  abstract clipboardReadText(): Promise<string>;
  abstract clipboardReadImage(): Promise<string>;
}

const swipe = record<SwipeGesture>({ numFingers: number, swipeDirection: oneOf('Up', 'Down') });
const sharedFile = record<SharedFile>({
  name: text,
  mimeType: text,
  size: number,
  uploadedUri: optional(text),
  base64: optional(text),
});

export const appBridgeDescription = describeService(AppBridge, 'appBridge', {
  appStatus: event({ result: oneOf(...appStatuses) }),
  pushPingReceived: event(),
  onBackPressed: event(),
  onOpenAppLink: event({ result: text }),
  onSharedMediaFiles: event({
    result: optional(
      record<SharedMedia>({
        files: (value) => listOf(sharedFile)(value ?? []),
        text: optional(text),
        targetJid: optional(text),
        room: (value) => value === true,
      }),
    ),
  }),
  openActiveCalls: event(),
  onManagedDeployConfigLoaded: event({
    result: record<{ defaultBaseUrl?: string }>({ defaultBaseUrl: optional(text) }),
  }),

  safeAreaInsets: event({
    result: record<Required<Insets>>({ left: number, top: number, right: number, bottom: number }),
  }),
  setColorScheme: oneWay(),
  setRecentContacts: oneWay(),

  setAcceptedSwipeGestures: oneWay(),
  onSwipeGesture: event({ result: swipe }),
  setAcceptedPinchGestures: oneWay(),
  onPinchGesture: event({
    result: record<PinchGesture>({
      areaIds: listOf(text),
      mode: oneOf('Start', 'Move', 'End'),
      scale: number,
      centerX: number,
      centerY: number,
    }),
  }),

  startFileUpload: oneWay(),
  uploadProgress: event({
    result: record<UploadProgressed>({ url: optional(text), uploadedBytes: number, uploadSizeBytes: number }),
  }),
  uploadFinished: event({
    result: record<UploadFinished>({
      url: optional(text),
      success: flag,
      response: optional(text),
      error: optional(text),
    }),
  }),

  logout: call(),
  openThirdPartyLoginWindow: call(),
  thirdPartyLoginResult: event({
    result: record<ThirdPartyLoginEnd>({ success: flag, aborted: (value) => value === true }),
  }),
  openErrorReportWindow: call(),
  setBadgeCount: oneWay(),
  debugAction: call({ result: text }),
  useOsCallIntegration: settableDataEvent({ result: flag }),
  clipboardReadText: call({ result: text }),
  clipboardReadImage: call({ result: text }),
});
