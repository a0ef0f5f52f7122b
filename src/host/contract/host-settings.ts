/** How a window that the user may keep open beside the main one behaves. */
export interface WindowSettings {
  readonly openAtStart: boolean;
  readonly alwaysOnTop: boolean;
}

const closed: WindowSettings = { openAtStart: false, alwaysOnTop: false };

/** The user's wishes that only the host can fulfil, each with what holds until the user changes it. */
export const hostSettings = {
  presenceWindowSettings: closed,
  ccDashboardWindowSettings: closed,
  activeCallWindowAlwaysOnTop: false,
  openTqWindowOnOnline: true,
  tqWindowAlwaysOnTop: false,

  /** Absent for the times that the host knows. */
  osIdleTimeoutMsecs: undefined as number | undefined,
  osExtendedIdleTimeoutMsecs: undefined as number | undefined,
  // Which states of the system count as "do not disturb".
  dndOnNotPresent: true,
  dndOnQuietHours: true,
  dndOnBusy: true,
  dndOnPresentationMode: true,

  // Whether the commands that administrators have configured run.
  executeFileOnAllCallsEnabled: true,
  executeFileOnOwnCallsEnabled: true,
  executeFileOnOwnCallsAcceptedEnabled: true,
  executeFileOnOwnCallsEndedEnabled: true,
};

/** What is missing has not been loaded yet. */
export type HostSettings = Partial<Readonly<typeof hostSettings>> & { readonly zoomFactor?: number };
