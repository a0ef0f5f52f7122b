import type { ApiConnectionStatus } from '#api/contract/api-client';
import type { AppWindow } from '#foundation/contract/windows';

/** What covers a window. */
export type PravenorWindowOverlayType =
  | 'Loading'
  | 'ConnectionLost'
  | 'LoginSuccessful'
  | 'LoginRequired'
  | 'LoginPending'
  | 'LogoutPending'
  | 'PermissionsRequired'
  | 'None'
  | 'UnsupportedBrowser'
  | 'NoEmbeddedRights';

export interface OverlayDecision {
  readonly overlay: PravenorWindowOverlayType;
  /** For the log. */
  readonly reason: string;
  /** The connection is away, but not long enough to cover what the user is doing. */
  readonly pendingDowngrade: boolean;
}

export interface WindowSituation {
  readonly window: AppWindow;
  readonly phoneShell: boolean;
  readonly translationLoaded: boolean;
  readonly embeddedWithoutRight: boolean;

  readonly loggedOut: boolean;
  readonly loginRequired: boolean;
  readonly connectionWasOnline: boolean;
  readonly status?: ApiConnectionStatus;
  readonly now: number;
}

/** Until then, people may still need what they were just reading. */
export const delayUntilConnectionLostOverlayMsecs = 5 * 60_000;
export const delayUntilConnectionLostIconMsecs = 3000;

/** The first rule that applies decides. */
export function determineOverlayType(situation: WindowSituation): OverlayDecision {
  const { window, status, loginRequired, now } = situation;
  const show = (overlay: PravenorWindowOverlayType, reason: string, pendingDowngrade = false) => ({
    overlay,
    reason,
    pendingDowngrade,
  });
  const { online, suspended, logoutPending } = status ?? {};
  const connectionError = !!(status?.errorMessage || status?.errorObject);

  if (window === 'Api') return show('None', 'api window');
  if (situation.embeddedWithoutRight) {
    return show('NoEmbeddedRights', 'context is embedded and user is missing UserRight.EmbeddedApp');
  }
  if (!situation.translationLoaded) return show('Loading', 'translation not loaded');
  // In the login window people may still choose another server.
  if (logoutPending && window !== 'Login') {
    return show(connectionError ? 'LogoutPending' : 'Loading', 'the server has yet to hear of the logout');
  }
  if (situation.loggedOut && window === 'Tq') return show('Loading', 'logged out');
  if (suspended && situation.phoneShell) return show('None', 'connection is suspended', true);

  // Whoever types a code goes on where the line was.
  if (status?.mfaRequired) return show('LoginRequired', 'mfa required');

  // A lost connection leaves the user what they were reading; a logout takes it from whoever comes next.
  if (situation.connectionWasOnline && !situation.loggedOut && !online && !suspended) {
    const reason = `connectionWasOnline and ${status ? 'connection offline' : 'no connection status'}`;
    const since = lastAlive(status);
    const recently = since > 0 && now - since < delayUntilConnectionLostOverlayMsecs;
    return recently ? show('None', reason, true) : show('ConnectionLost', reason);
  }

  if (loginRequired || connectionError) {
    const reasons = [loginRequired && 'login required', connectionError && 'connection error'];
    const hasLoginPage = window === 'Browser' || window === 'Login';
    return show(hasLoginPage ? 'LoginRequired' : 'LoginPending', reasons.filter(Boolean).join(' and '));
  }
  if (!status) return show('Loading', 'no connection status');
  if (!online && !suspended) return show('Loading', 'not online yet');
  return show(window === 'Login' ? 'LoginSuccessful' : 'None', 'all good');
}

/** A computer that slept had no chance to connect meanwhile. */
const lastAlive = (status: ApiConnectionStatus | undefined) =>
  Math.max(status?.lastOnlineDateTime ?? 0, status?.lastSleepWakeDateTime ?? 0);
