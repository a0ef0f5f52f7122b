import { release } from 'node:os';
import { systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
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

const log = getLogger('LocalAddressbookDrivers');
const darwinOfMacOs13 = 22;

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
  const isNewEnough = () => {
    const enough = Number.parseInt(release(), 10) >= darwinOfMacOs13;
    if (!enough) {
      log.w('macos contact integration not supported on macos versions earlier than 13')();
      unavailable.push({
        driverName: 'MacContacts',
        unavailableReasonKey: 'localAddressbook.driver.macTooOld',
      });
    }
    return enough;
  };
  const programs = [
    process.platform === 'win32' &&
      process.arch === 'x64' &&
      isEnabled('Outlook', true) &&
      outlook(() => texts.getText('addressbooks.outlook')),
    process.platform === 'darwin' &&
      isNewEnough() &&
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
