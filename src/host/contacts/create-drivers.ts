import { systemClock } from '../../foundation/clock';
import type { ExternalAppConfig } from '../contract/external-app-config';
import type { TranslationImpl } from '../texts';
import { contactsFile } from './drivers/contacts-file';
import { checkLocalAddressbookDriverEnabled } from './drivers/enabled';
import { macContacts } from './drivers/mac-contacts';
import { outlook } from './drivers/outlook';
import { ProgramDriver } from './drivers/program-driver';
import { MsGraphAddressbookDriver } from './graph/graph-driver';
import { MicrosoftSignIn } from './graph/sign-in';
import type { LocalAddressbookDriver } from './service/provider';

interface DriverSurroundings {
  readonly texts: TranslationImpl;
  readonly config: ExternalAppConfig;
  commandLineFlag(name: string): boolean | undefined;
  openBrowser(url: string): Promise<void>;
  /** Contacts for the work on this application. */
  readonly contactsFile?: string;
}

/** The kinds of address books that this computer can have. */
export function createDrivers(at: DriverSurroundings): LocalAddressbookDriver[] {
  const { texts, config } = at;
  const isEnabled = (
    name: keyof NonNullable<ExternalAppConfig['localAddressbookDrivers']>,
    byDefault: boolean,
  ) =>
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
  const drivers = programs.filter((program) => !!program).map((program) => new ProgramDriver(program));
  const { clientId, tenantId, orgContacts = false } = config.msGraph ?? {};
  if (!clientId || !isEnabled('MsGraph', true)) return drivers;
  const accounts = new MsGraphAddressbookDriver('MsGraph', {
    orgContacts,
    texts: () => texts.keys.msGraphDriver,
    clock: systemClock,
    createSignIn: (cache) => new MicrosoftSignIn({ clientId, tenantId, orgContacts }, cache, at.openBrowser),
  });
  return [...drivers, accounts];
}
