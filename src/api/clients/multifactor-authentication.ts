import { isA } from '../contract/api-client';
import {
  MfaAuthenticationInvalidCodeResponseContent,
  MfaAuthenticationResponseContent,
  MfaAuthenticationResponseContentComplete,
  MfaAuthenticationSentCodeStateResponseContent,
  MfaAuthenticationSetTrustedDeviceContent,
  MfaNotificationResolveResponseContent,
  MfaNotificationSubscribeResponseContent,
} from '../messages/login-flow';
import { ClientService } from './client-service';

const authentication = '/mfa/auth';
const notifications = '/mfa/notification/subscribe';
const isAnswer = isA(
  MfaAuthenticationResponseContent,
  MfaAuthenticationResponseContentComplete,
  MfaAuthenticationInvalidCodeResponseContent,
  MfaAuthenticationSentCodeStateResponseContent,
  MfaAuthenticationSetTrustedDeviceContent,
);

/** The second factor: of one's own login, and of logins elsewhere that wait for approval. */
export class MultifactorAuthenticationClientService extends ClientService {
  readonly name = 'MultifactorAuthenticationClientService';
  readonly authenticate = this.single(authentication, isAnswer);
  readonly observeAuthenticate = this.observed(authentication, isAnswer);
  readonly bidiObserveAuthenticate = this.bidirectional(authentication, isAnswer);
  readonly notifications = this.single(notifications, isA(MfaNotificationSubscribeResponseContent));
  readonly observeNotifications = this.observed(notifications, isA(MfaNotificationSubscribeResponseContent));
  readonly notificationResolve = this.single(
    '/mfa/notification/resolve',
    isA(MfaNotificationResolveResponseContent),
  );
}
