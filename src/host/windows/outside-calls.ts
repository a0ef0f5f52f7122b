import { getLogger } from '#foundation/contract/logging';
import type { ApiImpl } from '../api-state';
import type { MainWindowService } from '../contract/main-window';

const log = getLogger('OutsideCalls');

/** Calls that links and other programs ask for, perhaps before anybody is logged in. */
export class OutsideCalls {
  private awaited: string | undefined;

  constructor(
    private readonly api: Pick<ApiImpl, 'ready' | 'untilOnline'>,
    private readonly windows: {
      readonly login: () => unknown;
      readonly main: (reason: string) => Promise<MainWindowService>;
    },
  ) {}

  async initiateCall(target: string, source?: string): Promise<void> {
    const number = target.trim();
    // Asked for twice, as by a second click while the first one seems to do nothing.
    if (!number || number === this.awaited) return;
    this.awaited = number;
    try {
      if (!this.api.ready) this.windows.login();
      await this.api.untilOnline();
      // The user may have chosen another number meanwhile.
      if (number === this.awaited) (await this.windows.main('initiate call')).startCall(number, source);
    } catch (error) {
      log.reason('A call from outside', error, { logErrorAsWarn: true })();
    } finally {
      if (number === this.awaited) this.awaited = undefined;
    }
  }
}
