/** What further parts of the host put here when they start; until then the host goes on without them. */
export interface Integrations {
  /** Starts a call from outside of the windows, such as from a link. */
  initiateCall?: (target: string, source?: string) => void;
  /** Takes a link that the system opens with this application. */
  appOpenUrl?: (url: string) => void;

  /** Names the window that Windows has in the foreground; only for diagnostics. */
  foregroundWindow?: () => string | undefined;

  /** Their ends, in the order in which they run when the application quits. */
  readonly quitHandlers: {
    osIntegration?: QuitHandler;
    osNotification?: QuitHandler;
    headsets?: QuitHandler;
    localAddressbooks?: QuitHandler;
  };
}

export type QuitHandler = () => Promise<void> | void;

export const integrations: Integrations = { quitHandlers: {} };
