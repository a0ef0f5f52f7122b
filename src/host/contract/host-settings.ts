/** How a window that the user may keep open beside the main one behaves. */
export interface WindowSettings {
  readonly openAtStart: boolean;
  readonly alwaysOnTop: boolean;
}

/** The user's wishes that only the host can fulfil. What is missing has not been loaded yet. */
export interface HostSettings {
  readonly presenceWindowSettings?: WindowSettings;
  readonly ccDashboardWindowSettings?: WindowSettings;
  readonly activeCallWindowAlwaysOnTop?: boolean;
  readonly openTqWindowOnOnline?: boolean;
  readonly tqWindowAlwaysOnTop?: boolean;
  readonly zoomFactor?: number;

  readonly osIdleTimeoutMsecs?: number;
  readonly osExtendedIdleTimeoutMsecs?: number;
  // Which states of the system count as "do not disturb"; each does unless it is false.
  readonly dndOnNotPresent?: boolean;
  readonly dndOnQuietHours?: boolean;
  readonly dndOnBusy?: boolean;
  readonly dndOnPresentationMode?: boolean;

  // Whether the commands that administrators have configured run; each does unless it is false.
  readonly executeFileOnAllCallsEnabled?: boolean;
  readonly executeFileOnOwnCallsEnabled?: boolean;
  readonly executeFileOnOwnCallsAcceptedEnabled?: boolean;
  readonly executeFileOnOwnCallsEndedEnabled?: boolean;
}
