import type { LoginService } from '#api/contract/login';
import { EmbeddedInfo } from '#foundation/contract/client';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { StoredSetting, StoredSettingInfo } from './settings-store';

/** Some users get a simple interface; with `ToggleSimple` they may leave it. */
export type UiMode = 'Default' | 'ToggleSimple' | 'LockedSimple';

/** The server's numbers. */
const modes: { readonly [number: number]: UiMode | undefined } = {
  0: 'Default',
  10: 'ToggleSimple',
  20: 'LockedSimple',
};

/** Whether a user who may choose wants the simple interface. */
export const simpleUiChoice: StoredSettingInfo<boolean> = {
  key: 'simple-ui',
  storeLocation: 'Server',
  defaultValue: true,
};

const log = getLogger('UiModeService');

export class UiModeService {
  private readonly mode = new DataEventDispatcher<UiMode>();
  readonly onUiMode: IDataEvent<UiMode> = this.mode.expose();
  private readonly simple = new DataEventDispatcher(false);
  readonly simpleUi: IDataEvent<boolean> = this.simple.expose();
  readonly destroy: Remover;

  constructor(
    login: Pick<LoginService, 'user'>,
    private readonly embedded = EmbeddedInfo.embedded,
    private readonly choice?: StoredSetting<boolean>,
  ) {
    const removers = [
      login.user.on((user) => this.refreshUserUiMode(user?.userUiMode)),
      this.mode.on(() => this.refreshSimpleUi()),
      choice?.on(() => this.refreshSimpleUi()),
    ];
    this.destroy = () => {
      for (const remove of removers) remove?.();
      choice?.destroy();
    };
  }

  /** Only counts for users who may choose. */
  async setSimpleUi(simple: boolean): Promise<void> {
    await this.choice?.set(simple);
  }

  private refreshSimpleUi(): void {
    const mode = this.mode.value;
    const wanted = this.choice?.value ?? true;
    this.simple.triggerIfChanged(mode === 'LockedSimple' || (mode === 'ToggleSimple' && wanted));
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
