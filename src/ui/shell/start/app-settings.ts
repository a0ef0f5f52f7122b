import { SettableDataEventDispatcher } from '../../../foundation/contract/events';
import type { StorageService } from '../../../foundation/contract/storage';
import { type AppDarkMode, AppSettingsService } from '../contract/app-settings';

const choices: readonly AppDarkMode[] = ['Default', 'Light', 'Dark'];
const property = { name: 'appDarkMode', storageType: 'Local' } as const;

/** Kept where the next start finds it before the login, so that no dark room is lit up by a white page. */
export class AppSettingsServiceImpl extends AppSettingsService {
  readonly appDarkMode;

  constructor(storage: StorageService) {
    super();
    const stored = (text: string) => choices.find((choice) => choice === text) ?? 'Default';
    const appDarkMode = new SettableDataEventDispatcher<AppDarkMode>(async (choice) => {
      storage.setValue(property.name, choice);
      return choice;
    });
    this.appDarkMode = appDarkMode;
    // Other windows hear of it, too.
    storage.addStorageProperty(property, (_, value) => appDarkMode.triggerIfChanged(stored(value)));
  }
}
