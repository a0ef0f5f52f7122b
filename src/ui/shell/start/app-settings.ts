import { SettableDataEventDispatcher } from '../../../foundation/contract/events';
import type { StorageService } from '../../../foundation/contract/storage';
import { type AppDarkMode, AppSettingsService } from '../contract/app-settings';

const choices: readonly AppDarkMode[] = ['Default', 'Light', 'Dark'];

/** Kept where the next start finds it before the login, so that no dark room is lit up by a white page. */
export class AppSettingsServiceImpl extends AppSettingsService {
  readonly appDarkMode;
  readonly preferActiveCallsAsTab;

  constructor(storage: StorageService) {
    super();
    this.appDarkMode = stored(
      storage,
      'appDarkMode',
      (text) => choices.find((choice) => choice === text) ?? 'Default',
    );
    this.preferActiveCallsAsTab = stored(storage, 'preferActiveCallsAsTab', (text) => text === 'true');
  }
}

function stored<T extends string | boolean>(
  storage: StorageService,
  name: string,
  parse: (text: string) => T,
) {
  const setting = new SettableDataEventDispatcher<T>(async (value) => {
    storage.setValue(name, String(value));
    return value;
  });
  // Other windows hear of it, too.
  storage.addStorageProperty({ name, storageType: 'Local' }, (_, text) =>
    setting.triggerIfChanged(parse(text)),
  );
  return setting;
}
