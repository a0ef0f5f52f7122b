/** What protects the logins of users. */
import { isA, isBoolean } from '../contract/api-client';
import { UserEmailAuthenticationForUserResponse } from '../messages/user-lists';
import {
  UserAuthenticatedDeviceRequest,
  UserEmailAuthenticationMethodRequest,
  UserOtpAuthenticationMethodRequest,
} from '../messages/user-security';
import { ClientService } from './client-service';
import { entityClient, entityReader } from './entity-client';

const otp = '/access/userOtpAuthenticationMethod';
const email = '/access/userEmailAuthenticationMethod';
const devices = '/access/userAuthenticatedDevice';
const action = '/access/userAuthenticationMethodAction/query';

export class UserOtpAuthenticationMethodClientService extends entityClient(
  'UserOtpAuthenticationMethodClientService',
  UserOtpAuthenticationMethodRequest,
  otp,
) {}

export class UserOtpAuthenticationMethodDetailsClientService extends entityClient(
  'UserOtpAuthenticationMethodDetailsClientService',
  UserOtpAuthenticationMethodRequest,
  `${otp}/details`,
) {}

export class UserEmailAuthenticationMethodClientService extends entityClient(
  'UserEmailAuthenticationMethodClientService',
  UserEmailAuthenticationMethodRequest,
  email,
) {}

export class UserEmailAuthenticationMethodDetailsClientService extends entityClient(
  'UserEmailAuthenticationMethodDetailsClientService',
  UserEmailAuthenticationMethodRequest,
  `${email}/details`,
) {}

export class UserAuthenticatedDeviceClientService extends entityReader(
  'UserAuthenticatedDeviceClientService',
  UserAuthenticatedDeviceRequest,
  `${devices}/query`,
) {}

export class UserAuthenticatedDeviceRowClientService extends entityReader(
  'UserAuthenticatedDeviceRowClientService',
  UserAuthenticatedDeviceRequest,
  `${devices}/rowQuery`,
) {}

export class UserAuthenticatedDeviceDetailsClientService extends entityReader(
  'UserAuthenticatedDeviceDetailsClientService',
  UserAuthenticatedDeviceRequest,
  `${devices}/details/query`,
) {}

export class UserAuthenticationMethodActionClientService extends ClientService {
  readonly name = 'UserAuthenticationMethodActionClientService';
  /** Answers whether the code was right, or has been sent. */
  readonly performAction = this.single(action, isBoolean);
  readonly createEmailAuth = this.single(action, isA(UserEmailAuthenticationForUserResponse));
}
