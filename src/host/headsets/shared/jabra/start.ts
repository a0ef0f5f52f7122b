import type { Clock } from '#foundation/clock';
import type { Logger } from '#foundation/contract/logging';
import { JabraAdapter, logSdkError } from './adapter';
import { HeadsetDriverJabraImpl } from './driver';
import { type JabraSdk, type SdkLogEvent, sdkConstant } from './sdk';

export interface JabraStart {
  readonly loadSdk: () => Promise<JabraSdk>;
  /** By this the maker knows whose program it is. */
  readonly partnerKey: string;
  readonly appId: string;
  readonly appName: string;
  /** Browsers reach devices only in this way, and only those that the user has chosen. */
  readonly webHid?: boolean;
  readonly log: Logger;
  readonly clock: Clock;
}

/** Answers nothing when the library finds that it cannot work here. */
export async function startJabraDriver(start: JabraStart): Promise<HeadsetDriverJabraImpl | undefined> {
  const { log, clock, webHid, partnerKey, appId, appName } = start;
  const sdk = await start.loadSdk();
  const isWarning = (level: unknown) =>
    level === sdkConstant(sdk, 'ERROR') || level === sdkConstant(sdk, 'WARNING');
  const write = (event: SdkLogEvent | undefined) => {
    if (event) log[isWarning(event.level) ? 'w' : 'i'](`<${event.layer}> ${event.message}`)();
  };
  try {
    const api = await sdk.init({
      partnerKey,
      appId,
      appName,
      logger: { write },
      tracking: sdkConstant(sdk, 'TRACK_ALL'),
      ...(webHid && { transport: sdkConstant(sdk, 'WEB_HID') }),
    });
    if (!api) {
      log.w('The headset library has started without an answer')();
      return undefined;
    }
    const allow = webHid ? () => pair(sdk, log) : undefined;
    return new HeadsetDriverJabraImpl({ api: new JabraAdapter(sdk, api, log), log, clock, allow });
  } catch (error) {
    log.w('Jabra Driver could not be initialized', error)();
    logSdkError(sdk, error, log);
    throw error;
  }
}

async function pair(sdk: JabraSdk, log: Logger): Promise<void> {
  try {
    await sdk.webHidPairing?.();
    log.i('webHidPairing finished successfully')();
  } catch (error) {
    log.w('webHidPairing failed', error)();
  }
}
