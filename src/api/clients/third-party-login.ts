import { isA, isEmpty } from '../contract/api-client';
import {
  ThirdPartyLoginFinishedContent,
  ThirdPartyLoginGetDeviceInfoResponseContent,
  ThirdPartyLoginResponseContent,
} from '../messages/login-flow';
import { ClientService } from './client-service';

const path = '/thirdpartylogin/subscribe';
const isLoginNews = isA(ThirdPartyLoginResponseContent, ThirdPartyLoginFinishedContent);

/** Lets one device of a user approve the login of another. */
export class ThirdPartyLoginClientService extends ClientService {
  readonly name = 'ThirdPartyLoginClientService';
  readonly waitForLogin = this.single(path, isLoginNews);
  readonly observewaitForLogin = this.observed(path, isLoginNews);
  readonly getDeviceInfo = this.single(path, isA(ThirdPartyLoginGetDeviceInfoResponseContent));
  readonly authenticateDevice = this.single(path, isEmpty);
  readonly declineDevice = this.single(path, isEmpty);
}
