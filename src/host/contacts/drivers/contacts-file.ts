import { access, readFile } from 'node:fs/promises';
import type { ContactFolder, ContactProgram } from './program-driver';

/** Stands in for a program with contacts while this application is being worked on. */
export const contactsFile = (path: string): ContactProgram => ({
  driverName: 'ContactsFile',
  name: () => 'Contacts',
  checkAccess: () => access(path),
  readContacts: async () => JSON.parse(await readFile(path, 'utf8')) as ContactFolder[],
});
