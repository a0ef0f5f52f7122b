/** What lets users in: second factors, devices that are known already, keys for other programs, other providers. */
import {
  bool,
  contents,
  date,
  entities,
  Int64,
  id,
  int32,
  int64,
  list,
  Message,
  map,
  mapByNumber,
  OptionalInt64,
  one,
  optionalBool,
  Text,
  text,
  unordered,
} from '../codec/fields';

/** Sends codes by mail. */
export class UserEmailAuthenticationMethod extends Message {
  static override className = 'UserEmailAuthenticationMethod';
  static override wireOrder = [7, 6, 5, 2, 3, 4];

  id = int64('id', 2);
  userId = int64('userId', 3);
  email = text('email', 4);
  active = bool('active', 5);
  /** Sends a code as soon as one is needed. */
  autoSend = bool('autoSend', 6, true);
  codeLength = int32('codeLength', 7, 6);
}

export class UserEmailAuthenticationMethodDetails extends Message {
  static override className = 'UserEmailAuthenticationMethodDetails';
  static override wireOrder = [2, 6, 3, 5];

  userEmailAuthenticationMethod = one(UserEmailAuthenticationMethod, 'userEmailAuthenticationMethod', 2);
  challengeStateOpen = bool('challengeStateOpen', 3);
  lastChallengeSendDate = date('lastChallengeSendDate', 6);
  serializedId = id('serializedId', 5);

  get id() {
    return this.serializedId;
  }
}

export class UserEmailAuthenticationMethodRequest extends Message {
  static override className = 'UserEmailAuthenticationMethodRequest';

  userId = int64('userId', 2);
}

/** Codes that an app works out from a shared secret, by the time or by counting. */
export class UserOtpAuthenticationMethod extends Message {
  static override className = 'UserOtpAuthenticationMethod';

  id = int64('id', 2);
  userId = int64('u', 3);
  name = text('n', 4);
  /** TOTP or HOTP. */
  type = text('typ', 5, 'TOTP');
  active = bool('a', 6);
  createdAt = date('ca', 7);
  hashFunction = text('hf', 8, 'SHA1');
  codeLength = int32('cl', 9, 6);
  hotpCounter = int64('counter', 10);
  timePeriodSeconds = int32('tps', 11, 30);
  /** How many codes before and after the expected one are accepted. */
  discrepancy = int32('d', 12, 1);
}

export class UserOtpAuthenticationMethodDetails extends Message {
  static override className = 'UserOtpAuthenticationMethodDetails';
  static override wireOrder = [3, 2, 6, 7, 4];

  userOtpAuthenticationMethod = one(UserOtpAuthenticationMethod, 'us', 2);
  /** The picture that the app scans. */
  qrCodeDataUrl = text('qr', 3);
  supportedHashMethods = list(Text, 'shm', 4);
  sharedSecret = text('ss', 7);
  serializedId = id('serializedId', 6);

  get id() {
    return this.serializedId;
  }
}

export class UserOtpAuthenticationMethodRequest extends Message {
  static override className = 'UserOtpAuthenticationMethodRequest';

  userId = int64('userId', 2);
  otpType = text('otpType', 3);
}

/** A browser or an application from which the user has logged in. */
export class UserAuthenticatedDevice extends Message {
  static override className = 'UserAuthenticatedDevice';

  id = int64('id', 2);
  deviceId = int64('did', 3);
  userId = int64('u', 4);
  mfaChecked = bool('mc', 5);
  rememberMe = bool('rm', 6);
  sequenceNumber = int64('sn', 7);
  sequenceLastUpdateAt = date('slu', 8);
  createdIp = text('cip', 9);
  createdAt = date('ca', 10);
  createdUserAgent = text('cua', 11);
  domain = text('d', 12);
  lastLoginIp = text('lip', 13);
  lastLoginAt = date('ll', 14);
  lastOnlineAt = date('la', 15);
  lastLoginUserAgent = text('lua', 16);
  lastLoginClientInfo = text('ci', 17);
  lastLoginDeviceType = text('ldt', 18);
  lastLoginExecutedOn = text('lde', 19);
  lastLoginClientVersion = text('ldv', 20);
  creationCause = text('cc', 21);
  /** Needs no second factor. */
  trusted = bool('tr', 22);
}

export class UserAuthenticatedDeviceDetails extends Message {
  static override className = 'UserAuthenticatedDeviceDetails';

  userAuthenticatedDevice = one(UserAuthenticatedDevice, 'userAuthenticatedDevice', 2);
  currentDevice = bool('currentDevice', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class UserAuthenticatedDeviceRow extends Message {
  static override className = 'UserAuthenticatedDeviceRow';

  userAuthenticatedDevice = one(UserAuthenticatedDevice, 'userAuthenticatedDevice', 2);
  currentDevice = bool('currentDevice', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class UserAuthenticatedDeviceRequest extends Message {
  static override className = 'UserAuthenticatedDeviceRequest';
  static override wireOrder = [5, 4, 3, 2];

  userId = int64('userId', 2);
  online = optionalBool('online', 3);
  pushRegistration = optionalBool('pushRegistration', 4);
  deviceIds = list(Int64, 'deviceIds', 5);
}

/** Forgets devices that users have logged in from. */
export class ResetAuthenticatedDevicesRequest extends Message {
  static override className = 'ResetAuthenticatedDevicesRequest';

  ids = list(Int64, 'ids', 2);
  /** Includes the device that asks. */
  cutTheBranchYouAreSittingOn = bool('cutTheBranchYouAreSittingOn', 3);
}

export class ResetAuthenticatedDevicesResponse extends Message {
  static override className = 'ResetAuthenticatedDevicesResponse';

  errorsByDeviceId = mapByNumber(Text, 'errorsByDeviceId', 2);
}

/** Where a phone gets its notifications while the application sleeps. */
export class UserDevicePushReg extends Message {
  static override className = 'UserDevicePushReg';

  id = int64('id', 2);
  userDeviceId = int64('userDeviceId', 3);
  sipPhoneIds = unordered(OptionalInt64, 'dev', 4);
  appId = text('appId', 5);
  pushMfaCodes = bool('pushMfaCodes', 6);
  voipToken = text('voipToken', 7);
  standardToken = text('standardToken', 8);
  pushErrorCount = int32('pushErrorCount', 9);
  /** The numbers on the application's icon. */
  pushMissedCallCount = int32('pushMissedCallCount', 10);
  pushUnreadVoiceBoxCount = int32('pushUnreadVoiceBoxCount', 11);
  pushUnreadFaxCount = int32('pushUnreadFaxCount', 12);
  pushMissedChatCount = int32('pushMissedChatCount', 13);
  androidSupportsMissedCallDataNotification = bool('androidSupportsMissedCallDataNotification', 14);
  online = bool('online', 15);
  offlineSince = int64('offlineSince', 16);
}

/** A password of its own for a program, good only for what the flags allow. */
export class UserAppKey extends Message {
  static override className = 'UserAppKey';

  id = int64('id', 2);
  userId = int64('u', 3);
  name = text('n', 4);
  active = bool('a', 5);
  webdav = bool('wd', 6);
  exports = bool('exp', 7);
  ftp = bool('ftp', 8);
  ldap = bool('ldap', 9);
  ldapAuthOnly = bool('ldapa', 10);
  xmpp = bool('xmpp', 11);
  apiv1 = bool('apiv1', 12);
  provisioning = bool('prov', 13);
  backendApiv2 = bool('be', 14);
  createdAt = date('ca', 15);
  lastUse = date('lu', 16);
}

export class UserAppKeyDetails extends Message {
  static override className = 'UserAppKeyDetails';
  static override wireOrder = [3, 4, 2];

  userAppKey = one(UserAppKey, 'userAppKey', 2);
  allowApiV2AppKeys = bool('allowApiV2AppKeys', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class UserAppKeyRow extends Message {
  static override className = 'UserAppKeyRow';
  static override wireOrder = [3, 4, 2];

  userAppKey = one(UserAppKey, 'userAppKey', 2);
  allowApiV2AppKeys = bool('allowApiV2AppKeys', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class UserAppKeyRequest extends Message {
  static override className = 'UserAppKeyRequest';

  userId = int64('userId', 2);
}

/** Answered with the new password as a text. */
export class GenerateUserAppKeyPasswordRequest extends Message {
  static override className = 'GenerateUserAppKeyPasswordRequest';

  /** The key. */
  id = int64('id', 2);
}

/** An outside provider with whom users can log in. */
export class AuthProviderConfiguration extends Message {
  static override className = 'AuthProviderConfiguration';
  static override wireOrder = [5, 8, 3, 2, 6, 7, 4];

  id = int64('id', 2);
  name = text('name', 3);
  providerName = text('providerName', 4);
  companyId = int64('companyId', 5);
  /** Its word is enough. */
  skipMultiFactor = bool('skipMultiFactor', 6);
  openWithNativeBrowser = bool('openWithNativeBrowser', 8);
  customStringFields = map(Text, 'customStringFields', 7);
}

contents({
  1300: UserEmailAuthenticationMethodDetails,
  1301: UserEmailAuthenticationMethodRequest,
  1302: UserOtpAuthenticationMethodDetails,
  1303: UserOtpAuthenticationMethodRequest,
  1304: UserAuthenticatedDeviceDetails,
  1305: UserAuthenticatedDeviceRow,
  1306: UserAuthenticatedDeviceRequest,
  1307: ResetAuthenticatedDevicesRequest,
  1308: ResetAuthenticatedDevicesResponse,
  1309: UserAppKeyDetails,
  1310: UserAppKeyRow,
  1311: UserAppKeyRequest,
  1312: GenerateUserAppKeyPasswordRequest,
});

entities({
  1325: UserEmailAuthenticationMethod,
  1326: UserOtpAuthenticationMethod,
  1327: UserAuthenticatedDevice,
  1328: UserDevicePushReg,
  1329: UserAppKey,
  1330: AuthProviderConfiguration,
});
