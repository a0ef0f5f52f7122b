/** What a login needs beyond a password: the second factor, and the word of another device or an outside provider. */
import {
  bool,
  contents,
  date,
  enumeration,
  int64,
  list,
  type MemberOf,
  Message,
  one,
  text,
} from '../codec/fields';

// The second factor, on "/mfa/auth"

/** Asks for a code, or hands one in. */
export class MfaAuthenticationQueryContent extends Message {
  static override className = 'MfaAuthenticationQueryContent';

  selectAuthMethodId = text('selectAuthMethodId', 2);
  solution = text('solution', 3);
  trustDevice = bool('trustDevice', 4);
}

export class MfaAuthenticationSentCodeStateResponseContent extends Message {
  static override className = 'MfaAuthenticationSentCodeStateResponseContent';
  static override wireOrder = [5, 3, 6, 7, 2, 4];

  authMethodId = text('authMethodId', 2);
  requestDate = date('requestDate', 3);
  requestDateFormatted = text('requestDateFormatted', 4);
  ip = text('ip', 5);
  useragent = text('useragent', 6);
  /** The name of a `SendCodeVerificationChallengeState`, or a newer one. */
  state = text('state', 7);
}

export class MfaAuthenticationInvalidCodeResponseContent extends Message {
  static override className = 'MfaAuthenticationInvalidCodeResponseContent';

  errorMessage = text('errorMessage', 2);
}

export class MfaAuthenticationSetTrustedDeviceContent extends Message {
  static override className = 'MfaAuthenticationSetTrustedDeviceContent';

  trustedDevice = bool('trustedDevice', 2);
}

export class MfaAuthenticationResponseContent extends Message {
  static override className = 'MfaAuthenticationResponseContent';
}

/** The second factor is done. */
export class MfaAuthenticationResponseContentComplete extends Message {
  static override className = 'MfaAuthenticationResponseContentComplete';
}

// Logins elsewhere that this user can let in, on "/mfa/notification/…"

export type SendCodeVerificationChallengeState = MemberOf<typeof SendCodeVerificationChallengeState>;
export const SendCodeVerificationChallengeState = enumeration('SendCodeVerificationChallengeState', [
  'Open',
  'Accepted',
  'Declined',
  'Expired',
  'SendFailed',
  'RateLimit',
]);

export class MfaNotification extends Message {
  static override className = 'MfaNotification';

  uuid = text('uuid', 2);
  /** Names the request in push notifications to phones. */
  insecureUuid = text('insecureUuid', 3);
  remoteIp = text('remoteIp', 4);
  userAgent = text('userAgent', 5);
  deviceType = text('deviceType', 6);
  executedOn = text('executedOn', 7);
  clientVersion = text('clientVersion', 8);
  createdFormatted = text('createdFormatted', 9);
}

export class ResolvedMfaNotification extends Message {
  static override className = 'ResolvedMfaNotification';

  uuid = text('uuid', 2);
  insecureUuid = text('insecureUuid', 3);
  remoteIp = text('remoteIp', 4);
  userAgent = text('userAgent', 5);
  deviceType = text('deviceType', 6);
  executedOn = text('executedOn', 7);
  clientVersion = text('clientVersion', 8);
  state = one(SendCodeVerificationChallengeState, 'state', 9);
}

export class MfaNotificationSubscribeQueryContent extends Message {
  static override className = 'MfaNotificationSubscribeQueryContent';
}

export class MfaNotificationSubscribeResponseContent extends Message {
  static override className = 'MfaNotificationSubscribeResponseContent';
  static override wireOrder = [5, 4, 3, 2];

  fullList = bool('fullList', 2);
  mfaEnabled = bool('mfaEnabled', 3);
  newNotifications = list(MfaNotification, 'newNotifications', 4);
  resolvedNotifications = list(ResolvedMfaNotification, 'resolvedNotifications', 5);
}

export class MfaNotificationResolveQueryContent extends Message {
  static override className = 'MfaNotificationResolveQueryContent';

  uuid = text('uuid', 2);
  accept = bool('accept', 3);
}

export class MfaNotificationResolveResponseContent extends Message {
  static override className = 'MfaNotificationResolveResponseContent';

  /** The server spells it so. */
  succcess = bool('succcess', 2);
}

// Logins that began on another device or with an outside provider, on "/thirdpartylogin/subscribe"

export class ThirdPartyLoginQueryContent extends Message {
  static override className = 'ThirdPartyLoginQueryContent';

  rememberMe = bool('rememberMe', 2);
}

export class ThirdPartyLoginResponseContent extends Message {
  static override className = 'ThirdPartyLoginResponseContent';

  loginUuid = text('loginUuid', 2);
}

/** Ends the wait; a success brings credentials that are good for one login. */
export class ThirdPartyLoginFinishedContent extends Message {
  static override className = 'ThirdPartyLoginFinishedContent';
  static override wireOrder = [5, 2, 3, 4];

  success = bool('success', 2);
  loginName = text('loginName', 3);
  oneTimePassword = text('oneTimePassword', 4);
  errorKey = text('errorKey', 5);
}

export class ThirdPartyLoginGetDeviceInfoQueryContent extends Message {
  static override className = 'ThirdPartyLoginGetDeviceInfoQueryContent';

  loginUuid = text('loginUuid', 2);
}

export class ThirdPartyLoginGetDeviceInfoResponseContent extends Message {
  static override className = 'ThirdPartyLoginGetDeviceInfoResponseContent';
  static override wireOrder = [3, 2, 4];

  clientInfo = text('clientInfo', 2);
  clientIp = text('clientIp', 3);
  timestamp = int64('timestamp', 4);
}

export class ThirdPartyLoginAuthenticateDeviceQueryContent extends Message {
  static override className = 'ThirdPartyLoginAuthenticateDeviceQueryContent';

  loginUuid = text('loginUuid', 2);
}

export class ThirdPartyLoginDeclineDeviceQueryContent extends Message {
  static override className = 'ThirdPartyLoginDeclineDeviceQueryContent';

  loginUuid = text('loginUuid', 2);
}

contents({
  20: MfaAuthenticationQueryContent,
  21: MfaAuthenticationSentCodeStateResponseContent,
  22: MfaAuthenticationInvalidCodeResponseContent,
  23: MfaAuthenticationSetTrustedDeviceContent,
  24: MfaAuthenticationResponseContent,
  25: MfaAuthenticationResponseContentComplete,
  26: MfaNotificationSubscribeQueryContent,
  27: MfaNotificationSubscribeResponseContent,
  28: MfaNotificationResolveQueryContent,
  29: MfaNotificationResolveResponseContent,
  30: ThirdPartyLoginQueryContent,
  31: ThirdPartyLoginResponseContent,
  32: ThirdPartyLoginFinishedContent,
  33: ThirdPartyLoginGetDeviceInfoQueryContent,
  34: ThirdPartyLoginGetDeviceInfoResponseContent,
  35: ThirdPartyLoginAuthenticateDeviceQueryContent,
  36: ThirdPartyLoginDeclineDeviceQueryContent,
});
