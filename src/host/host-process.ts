import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import type { IpcBase } from '#foundation/contract/ipc';
import { getLogger } from '#foundation/contract/logging';
import { createIpcServer } from '#foundation/contract/messaging';
import type { Language } from '#foundation/contract/texts';
import {
  type BuildEnvironment,
  type HostProcessService,
  hostProcessDescription,
} from './contract/host-process';
import type { LogStore } from './log-store';

/** What the windows have told the host about themselves. */
export interface ToldByWindows {
  readonly onLanguageChange: IDataEvent<Language>;
  readonly onEnvironment: IDataEvent<BuildEnvironment>;
  readonly badgeCount: IDataEvent<number>;
  readonly doNotDisturb: IDataEvent<boolean>;
  readonly ringing: IDataEvent<boolean>;
  readonly inCall: IDataEvent<boolean>;
}

/** Takes the windows' log lines and what else they tell the host. */
export function serveHostProcess(ipc: IpcBase, logStore: LogStore): ToldByWindows {
  const log = getLogger('HostProcess');
  const onLanguageChange = new DataEventDispatcher<Language>();
  const onEnvironment = new DataEventDispatcher<BuildEnvironment>();
  const badgeCount = new DataEventDispatcher(0);
  const doNotDisturb = new DataEventDispatcher(false);
  const ringing = new DataEventDispatcher(false);
  const inCall = new DataEventDispatcher(false);
  const service: HostProcessService = {
    log: (level, line) => logStore.log(level, 'window', line),
    getLogMessages: async () => logStore.getLogMessages(),
    errorPresent: logStore.logErrorPresent,
    setLanguage: (language) => {
      if (language === 'de' || language === 'en') onLanguageChange.triggerIfChanged(language);
      else log.e(`Invalid language-change args: ${JSON.stringify(language)}`)();
    },
    setEnvironment: (environment) => onEnvironment.triggerIfChanged(environment),
    setBadgeCount: (count) => badgeCount.triggerIfChanged(count > 0 ? Math.floor(count) : 0),
    setDoNotDisturb: (active) => doNotDisturb.triggerIfChanged(!!active),
    setRinging: (active) => ringing.triggerIfChanged(!!active),
    setInCall: (active) => inCall.triggerIfChanged(!!active),
    triggerTestError: async () => {
      log.w('Trigger test error')();
      return (() => {}) as unknown as undefined;
    },
  };
  createIpcServer(ipc, service, hostProcessDescription, (caller) => ({
    log: (level, line) => logStore.log(level, caller, line),
  }));
  return { onLanguageChange, onEnvironment, badgeCount, doNotDisturb, ringing, inCall };
}
