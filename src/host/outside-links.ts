import { shell } from 'electron';
import { getLogger } from '../foundation/contract/logging';
import { brandingAppUrlScheme } from '../foundation/platform/edition';
import { mayLeave } from './link-schemes';
import { branding } from './start/installation';

const log = getLogger('OutsideLinks');

/** Hands an address to whatever the system opens it with, such as the web browser. */
export async function openExternal(url: string): Promise<void> {
  if (!mayLeave(url, brandingAppUrlScheme(branding))) {
    log.w('Refused to open an address whose kind may start a program')();
    throw new Error('This kind of address is not opened.');
  }
  await shell.openExternal(url);
}
