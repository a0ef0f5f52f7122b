import type { MediaStreamType } from '#features/webrtc/contract/media';
import type { IEvent, ISettableDataEvent } from '#foundation/contract/events';

/** A file that only the shell can read, and where it is to go. */
export interface ShellUpload {
  readonly url: string;
  readonly uploadId: string;
  readonly key: string;
  readonly fileName: string;
  readonly mimeType: string;
  readonly nativeUri: string;
  readonly size: number;
}

export interface UploadProgressed {
  readonly url?: string;
  readonly uploadedBytes: number;
  readonly uploadSizeBytes: number;
}

export interface UploadFinished {
  readonly url?: string;
  readonly success: boolean;
  readonly response?: string;
  readonly error?: string;
}

export interface ErrorReportForShell {
  readonly errorReportUrl: string;
  readonly clientVersion: string;
  readonly logData: string;
  readonly apiStats: string;
  readonly uiStats: string;
  readonly debugInfo: string;
  readonly language: string;
  readonly voipCalls: readonly { readonly id: string; readonly display: string }[];
}

/** Works together with the app around the page; absent outside phones. */
export abstract class NativeIntegrationService {
  /** Users describe a problem with a call in a popup; else the report goes at once. */
  abstract readonly callErrorReportPopup: boolean;
  abstract openErrorReportWindow(report: ErrorReportForShell): Promise<void>;

  /** The frame of the phone takes the colours of what the page shows. */
  abstract updateColorScheme(): void;

  abstract startFileUpload(upload: ShellUpload): void;
  abstract readonly onUploadProgress: IEvent<UploadProgressed>;
  abstract readonly onUploadFinished: IEvent<UploadFinished>;

  abstract readonly onAppResumed: IEvent;
  abstract readonly useOsCallIntegration: ISettableDataEvent<boolean>;
  /** The app was started for something, so what was open the last time stays away. */
  abstract wantsToOpenStartupApps(): boolean;
  abstract getInitialZoomFactor(): Promise<number>;

  abstract hangupCall(callId: string, reason: string): Promise<boolean>;
  abstract initiateCall(number: string, type?: MediaStreamType, callScreenCallId?: string): Promise<boolean>;
  abstract openLoginOtherDeviceDialog(code: string): Promise<void>;

  // For developers, who see the phone's page in a browser.
  abstract reloadWithSettings(settings: Readonly<Record<string, boolean>>): void;
  abstract updateBadgeCount(count: number): void;
  abstract debugAction(action: string): Promise<string>;
}
