import { shell } from 'electron';
import edition from '#assets/branding/edition.json';
import { getLogger } from '#foundation/contract/logging';
import { mayLeave } from './link-schemes';

const log = getLogger('OutsideLinks');

/** Hands an address to whatever the system opens it with, such as the web browser. */
export async function openExternal(url: string): Promise<void> {
  if (!mayLeave(url, edition.id)) {
    log.w('Refused to open an address whose kind may start a program')();
    throw new Error('This kind of address is not opened.');
  }
  await shell.openExternal(url);
}
