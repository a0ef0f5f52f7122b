import {
  catchError,
  defer,
  EMPTY,
  filter,
  finalize,
  map,
  merge,
  mergeMap,
  type Observable,
  of,
  take,
} from 'rxjs';
import { ApiClientServiceImpl } from '../client/api-client-service';
import { ThirdPartyLoginClientService } from '../clients/third-party-login';
import type { ApiConnectionFactory, ConnectionSettings } from '../contract/connection';
import type { ThirdPartyLoginResult } from '../contract/login';
import { ThirdPartyLoginFinishedContent, ThirdPartyLoginQueryContent } from '../messages/login-flow';

const failure: ThirdPartyLoginResult = { success: false, error: 'SERVER_ERROR' };

/**
 * Waits until another device of the user lets this one in; `onWaiting` hears by what name that device finds it.
 * Nobody is logged in meanwhile, so this has a connection of its own and leaves the window's as it is.
 */
export function askOtherDevice(
  factory: ApiConnectionFactory,
  settings: ConnectionSettings,
  rememberMe: boolean,
  onWaiting: (loginUuid: string) => void,
): Observable<ThirdPartyLoginResult> {
  return defer(() => {
    const api = new ApiClientServiceImpl(factory, { ...settings, allowAnonymous: true });
    const question = ThirdPartyLoginQueryContent.of({ rememberMe });
    const outcome = new ThirdPartyLoginClientService(api).observewaitForLogin(question).pipe(
      mergeMap((answer) => {
        if (answer instanceof ThirdPartyLoginFinishedContent) return of(resultOf(answer));
        onWaiting(answer.loginUuid ?? '');
        return EMPTY;
      }),
      catchError(() => of(failure)),
    );
    const broken = api.onConnectionStatus.observe().pipe(filter(({ errorMessage }) => !!errorMessage));
    const refused = merge(broken, api.onLoginRequired.observe()).pipe(map(() => failure));
    api.connect();
    return merge(outcome, refused).pipe(
      take(1),
      finalize(() => void api.disconnect()),
    );
  });
}

function resultOf(answer: ThirdPartyLoginFinishedContent): ThirdPartyLoginResult {
  const { success, loginName, oneTimePassword, errorKey } = answer;
  if (!success || !loginName || !oneTimePassword) return { success: false, error: errorKey ?? 'DECLINED' };
  return { success, credentials: { username: loginName, password: oneTimePassword } };
}
