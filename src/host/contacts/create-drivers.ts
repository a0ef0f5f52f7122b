import type { ExternalAppConfig } from '../contract/external-app-config';
import type { TranslationImpl } from '../texts';
import { contactsFile } from './drivers/contacts-file';
import { checkLocalAddressbookDriverEnabled } from './drivers/enabled';
import { macContacts } from './drivers/mac-contacts';
import { outlook } from './drivers/outlook';
import { ProgramDriver } from './drivers/program-driver';
import type { LocalAddressbookDriver } from './service/provider';

interface DriverSurroundings {
  readonly texts: TranslationImpl;
  readonly config: ExternalAppConfig;
  commandLineFlag(name: string): boolean | undefined;
  /** Contacts for the work on this application. */
  readonly contactsFile?: string;
}

/** The kinds of address books that this computer can have. */
export function createDrivers(at: DriverSurroundings): LocalAddressbookDriver[] {
  const { texts, config } = at;
  const isEnabled = (name: 'Outlook' | 'MacContacts', byDefault: boolean) =>
    checkLocalAddressbookDriverEnabled(
      name,
      byDefault,
      at.commandLineFlag(`--addressbook${name}`),
      config.localAddressbookDrivers?.[name],
    );
  const programs = [
    process.platform === 'win32' &&
      isEnabled('Outlook', true) &&
      outlook(() => texts.getText('addressbooks.outlook')),
    process.platform === 'darwin' &&
      isEnabled('MacContacts', true) &&
      macContacts(() => texts.getText('addressbooks.macContacts')),
    at.contactsFile && contactsFile(at.contactsFile),
  ];
  return programs.filter((program) => !!program).map((program) => new ProgramDriver(program));
}
