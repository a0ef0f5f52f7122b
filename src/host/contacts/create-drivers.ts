import { systemClock } from '../../foundation/clock';
import type { ExternalAppConfig } from '../contract/external-app-config';
import type { UnavailableDriver } from '../contract/local-addressbook-service';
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

export interface ContactDrivers {
  readonly drivers: readonly LocalAddressbookDriver[];
  readonly unavailable: readonly UnavailableDriver[];
}

/** The kinds of address books that this computer can have, and those that it may not. */
export function createDrivers(at: DriverSurroundings): ContactDrivers {
  const { texts, config } = at;
  const unavailable: UnavailableDriver[] = [];
  const isEnabled = (
    driverName: keyof NonNullable<ExternalAppConfig['localAddressbookDrivers']>,
    byDefault: boolean,
  ) => {
    const enabled = checkLocalAddressbookDriverEnabled(
      driverName,
      byDefault,
      at.commandLineFlag(`--addressbook${driverName}`),
      config.localAddressbookDrivers?.[driverName],
    );
    if (!enabled) unavailable.push({ driverName, unavailableReasonKey: 'localAddressbook.driver.disabled' });
    return enabled;
  };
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
  if (!clientId || !isEnabled('MsGraph', true)) return { drivers, unavailable };
  const accounts = new MsGraphAddressbookDriver('MsGraph', {
    orgContacts,
    texts: () => texts.keys.msGraphDriver,
    clock: systemClock,
    createSignIn: (cache) => new MicrosoftSignIn({ clientId, tenantId, orgContacts }, cache, at.openBrowser),
  });
  return { drivers: [...drivers, accounts], unavailable };
}
