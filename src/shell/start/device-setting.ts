import { SettableDataEventDispatcher } from '#foundation/contract/events';
import type { StorageService } from '#foundation/contract/storage';

/** A choice for this device, whoever is logged in: the next start finds it before the login. */
export function deviceSetting<T extends string | number | boolean>(
  storage: StorageService,
  name: string,
  parse: (text: string) => T,
  format: (value: T) => string = String,
) {
  const setting = new SettableDataEventDispatcher<T>(async (value) => {
    storage.setProperty(name, format(value));
    return value;
  });
  // Other windows hear of it, too.
  storage.addStorageProperty({ name, storageType: 'Local' }, (_, text) =>
    setting.triggerIfChanged(parse(text)),
  );
  return setting;
}
