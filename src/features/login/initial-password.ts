import { getLogger } from '#foundation/contract/logging';

const log = getLogger('InitialPassword');

/** Has the server mail a first password; whether such a user exists, it doesn't tell. */
export async function requestInitialPassword(baseUrl: string, userNameOrEmail: string): Promise<boolean> {
  const target = new URL('v2/api/initialPassword', baseUrl);
  log.i(`Sending password request to ${target}`)();
  try {
    const { status } = await fetch(target, {
      method: 'POST',
      body: new URLSearchParams({ userNameOrEmail }),
    });
    if (status !== 200) log.w(`The password request failed with status ${status}`)();
    return status === 200;
  } catch (error) {
    log.reason('The password request', error)();
    return false;
  }
}
