import type { LoginService } from '../../../api/contract/login';
import { EmbeddedInfo } from '../../../foundation/contract/client';
import { DataEventDispatcher, type IDataEvent, type Remover } from '../../../foundation/contract/events';
import { getLogger } from '../../../foundation/contract/logging';

/** Some users get a simple interface; with `ToggleSimple` they may leave it. */
export type UiMode = 'Default' | 'ToggleSimple' | 'LockedSimple';

/** The server's numbers. */
const modes: { readonly [number: number]: UiMode | undefined } = {
  0: 'Default',
  10: 'ToggleSimple',
  20: 'LockedSimple',
};

const log = getLogger('UiModeService');

export class UiModeService {
  private readonly mode = new DataEventDispatcher<UiMode>();
  readonly onUiMode: IDataEvent<UiMode> = this.mode.expose();
  readonly destroy: Remover;

  constructor(
    login: Pick<LoginService, 'user'>,
    private readonly embedded = EmbeddedInfo.embedded,
  ) {
    this.destroy = login.user.on((user) => this.refreshUserUiMode(user?.userUiMode));
  }

  private refreshUserUiMode(number = -1): void {
    if (this.embedded) {
      this.mode.triggerIfChanged('Default');
      return;
    }
    const mode = modes[number];
    if (mode) this.mode.triggerIfChanged(mode);
    else if (number !== -1) log.w(`Unknown UiMode ${number}. Ignoring update.`)();
  }
}
