import { expect, it } from 'vitest';
import { DaoUpdateRequest } from '#api/messages/data-access';
import { Settings, User } from '#api/messages/users';
import { describeCards } from '../chat/cards';
import { createAskers } from '../queries/testing';
import { Server } from '../server';

it('groups the contacts as their owner wants, without what the others keep to themselves', async () => {
  const server = new Server({ port: 0 });
  const logIn = createAskers(server);
  const [anna, nele] = [logIn('anna'), logIn('nele')];
  const set = async (name: 'anna' | 'nele', settings: Partial<Settings>) => {
    const update = DaoUpdateRequest.of({
      requestType: 'Update',
      ids: [server.logins.findAccount(name)!.user.userId!],
      updateData: User.of({ settings: Settings.of(settings) }),
      updateFields: Object.keys(settings).map((field) => `settings.${field}`),
    });
    await { anna, nele }[name]('/access/user/update', update);
  };
  const contacts = () => server.chat.contactsOf('anna@orvane.example').filter(({ visible }) => visible);
  const groups = () => [...new Set(contacts().flatMap((contact) => contact.groups ?? []))];
  expect(groups()).toContain('Kundendienst');
  await set('anna', { chatBuddyListType: 'Groups' });
  expect(groups()).toEqual(['Vertrieb']);
  await set('anna', { chatBuddyListType: 'CompanyByLocation' });
  expect(groups()).toEqual(['Köln']);

  const everybody = contacts().length;
  await set('nele', { chatBuddyListVisibilityType: 'OnlyBuddies', emailVisibility: 'None' });
  expect(contacts()).toHaveLength(everybody - 1);
  const users = ['anna', 'nele'].map((name) => server.chat.users.get(`${name}@orvane.example`)!);
  const emails = users.map((viewer) => {
    const { vcards } = describeCards(users.slice(1), server.company, undefined, viewer);
    return vcards?.[0]?.personAddress?.email;
  });
  expect(emails).toEqual([undefined, 'n.petersen@orvane.example']);
});
