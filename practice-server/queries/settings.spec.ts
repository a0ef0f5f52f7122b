/*
 * Checks settings, profiles, teams, sounds and devices by sending requests as logged-in people to
 * a server made anew for each test. What ask returns are the answers to one request, while heard
 * gives what has been pushed to that client since the last look. Expected lists must match in
 * length too, so a message too many fails a test just as a missing one does.
 */
import { expect, it } from 'vitest';
import { DaoQueryRequest, DaoUpdateRequest } from '#api/messages/data-access';
import {
  ResetAuthenticatedDevicesRequest,
  type UserAuthenticatedDeviceRow,
  UserOtpAuthenticationMethod,
} from '#api/messages/user-security';
import { Server } from '../server';
import { createAskers, logIn } from './testing';

// Desktop and laptop are two logins of one user, so they share their settings; the stranger
// watches a setting of the same name that belongs to another user.
it('tells all devices of a user what one of them has set, and refuses what is based on old values', async () => {
  const server = new Server({ port: 0 });
  const [desktop, laptop, stranger] = [logIn(server, 'anna'), logIn(server, 'anna'), logIn(server, 'jonas')];
  // The 0 is the version that the client knows, which stands for none yet.
  const watch = { t: 'UserSettingNodeRequest', nodeType: 'User', subscribeNodeNames: { sound: 0 } };
  for (const one of [desktop, stranger]) {
    expect(await one.ask('/access/userSettingsNodes/query', watch, true)).toMatchObject([{ updates: [] }]);
  }
  const set = (newContent: string, previousVersion: number) =>
    laptop.ask('/access/userSettingsNodes/update', {
      t: 'UserSettingNodeUpdateRequest',
      nodeType: 'User',
      nodeName: 'sound',
      newContent,
      previousVersion,
    });
  // Nothing is stored yet, so the current version is 0; the update fits it and makes version 1.
  expect(await set('"on"', 0)).toMatchObject([{ result: 'Ok', newVersion: 1 }]);
  // This one is based on version 0 too, but version 1 holds by now. The answer names the current
  // version, and the content stays as it is.
  expect(await set('"off"', 0)).toMatchObject([{ result: 'ConcurrentModificationError', newVersion: 1 }]);
  // One message for two attempts: the refused update is not passed on.
  expect(desktop.heard()).toMatchObject([{ updates: [{ nodeName: 'sound', version: 1, content: '"on"' }] }]);
  expect(stranger.heard()).toEqual([]);
});

it('keeps telephony settings, which colleagues see at once', async () => {
  const server = new Server({ port: 0 });
  const [anna, jonas] = [logIn(server, 'anna'), logIn(server, 'jonas')];
  const [info] = (await anna.ask('/voip/settings', { t: 'VoipSettingsInfoRequest' }, true)) as [
    { personId: number; routeSettings: [{ routeId: number }] },
  ];
  // An empty object matches whatever stands in its place, so this asks for three profiles and
  // checks the name of the first alone.
  expect(info).toMatchObject({ selectedProfileId: 1, dnd: false, profiles: [{ name: 'Büro' }, {}, {}] });
  const status = { t: 'PhoneStatusSubscribeQueryContent', subscribeIds: { [info.personId]: 0 } };
  // Jonas has to subscribe before the change, or there would be nothing for him to hear.
  await jonas.ask('/chat/phonestatus', status, true);

  const globalDndUpdate = { updateType: 'DndOnly', newDnd: true, newMessage: 'Fokus' };
  // The new settings come first, as they are pushed to the subscription of Anna, and the outcome
  // of the request comes last.
  expect(
    await anna.ask('/voip/settings', { t: 'VoipSettingsDndUpdateRequest', globalDndUpdate }),
  ).toMatchObject([{ dnd: true, message: 'Fokus' }, { success: true }]);
  expect(jonas.heard()).toMatchObject([{ phoneStatusUpdates: [{ dnd: true, msg: 'Fokus' }] }]);
  // Whoever silences or frees their own line alone is no less silent or free.
  const [{ routeId }] = info.routeSettings;
  const routeDndUpdates = [{ routeId, dndUpdate: { updateType: 'DndOnly', newDnd: false, newMessage: '' } }];
  await anna.ask('/voip/settings', { t: 'VoipSettingsDndUpdateRequest', routeDndUpdates });
  // Anna has silenced everything before; freeing this one line is enough to show her as free. The
  // earlier message is not in the list again.
  expect(jonas.heard()).toMatchObject([{ phoneStatusUpdates: [{ dnd: false }] }]);
  const loading = { t: 'VoipSettingsProfileLoadRequest', personId: info.personId, loadProfileId: 2 };
  // Jonas names the person of Anna, and a profile can't be loaded for somebody else.
  expect(await jonas.ask('/voip/settings', loading)).toEqual(['ACCESS_DENIED']);
});

it('brings back with a profile what was set when it was saved', async () => {
  const anna = logIn(new Server({ port: 0 }), 'anna');
  // The subscription makes the settings come back with each later request, which send relies on.
  await anna.ask('/voip/settings', { t: 'VoipSettingsInfoRequest' }, true);
  // The last answer is the outcome, so the one before it holds the settings.
  const send = async (request: object) => (await anna.ask('/voip/settings', request)).at(-2);
  const load = (loadProfileId: number) => send({ t: 'VoipSettingsProfileLoadRequest', loadProfileId });

  const globalDndUpdate = { updateType: 'DndOnly', newDnd: true, newMessage: 'Fokus' };
  const changed = await send({ t: 'VoipSettingsDndUpdateRequest', globalDndUpdate });
  // The profile stays selected but is marked as modified, since the change is not saved in it.
  expect(changed).toMatchObject({ selectedProfileId: 1, dnd: true, statusModified: true });
  const save = { t: 'VoipSettingsProfileSaveRequest', profileSaveType: 'SaveNew', saveProfileName: 'Fokus' };
  // There are three profiles at first, so the new one gets the id 4. It takes over what holds now
  // and thus counts as unmodified.
  expect(await send(save)).toMatchObject({ selectedProfileId: 4, dnd: true, statusModified: false });
  // Profile 1 has not been saved since, so it brings back the state before the change.
  expect(await load(1)).toMatchObject({ selectedProfileId: 1, dnd: false, statusModified: false });
  expect(await load(4)).toMatchObject({ selectedProfileId: 4, dnd: true, message: 'Fokus' });
});

it('keeps a setting with each profile, where that is asked for', async () => {
  const anna = logIn(new Server({ port: 0 }), 'anna');
  const node = { nodeType: 'User', nodeName: 'chat' };
  const watch = { t: 'UserSettingNodeRequest', nodeType: 'User', subscribeNodeNames: { chat: 0 } };
  await anna.ask('/access/userSettingsNodes/query', watch, true);
  const set = (newContent: string, previousVersion: number) =>
    anna.ask('/access/userSettingsNodes/update', {
      ...{ t: 'UserSettingNodeUpdateRequest', ...node, storeInProfile: true },
      ...{ newContent, previousVersion },
    });
  // Keeps just the news about settings nodes. The operator throws on a plain string, so an answer
  // like 'ACCESS_DENIED' fails the test instead of being filtered out.
  const change = async (request: object) =>
    (await anna.ask('/voip/settings', request)).filter((news) => 'updates' in (news as object));
  const load = (loadProfileId: number) => change({ t: 'VoipSettingsProfileLoadRequest', loadProfileId });
  const brings = (content: string) => [{ updates: [{ nodeName: 'chat', content }] }];
  // Both values are set while profile 2 is selected, so "away" belongs to it in the end.
  await load(2);
  await set('"here"', 0);
  await set('"away"', 1);
  // Profile 1 has nothing kept for this setting, so it brings the content from the first time that
  // it was stored with profiles, "here".
  expect(await load(1)).toMatchObject(brings('"here"'));
  expect(await load(2)).toMatchObject(brings('"away"'));
  const save = { t: 'VoipSettingsProfileSaveRequest', profileSaveType: 'SaveNew', saveProfileName: 'Lager' };
  // Saving a new profile selects it without changing the content, so there is no news.
  expect(await change(save)).toEqual([]);
  await load(1);
  // Profile 4 got "away" when it was left for profile 1, as that was the content at the time.
  expect(await load(4)).toMatchObject(brings('"away"'));
});

it("books the devices of its members into a team, and nobody else's", async () => {
  const server = new Server({ port: 0 });
  const [miriam, anna] = [logIn(server, 'miriam'), logIn(server, 'anna')];
  const watch = { t: 'VoipSettingsInfoRequest' };
  type Info = { readonly teamInfos: { readonly teamId: number; readonly bookedDevices: number[] }[] };
  const [info] = (await miriam.ask('/voip/settings', watch, true)) as [Info];
  const { teamId, bookedDevices } = info.teamInfos[0]!;
  const book = { t: 'VoipSettingsUpdateTeamDevicesRequest', teamId, deviceId: bookedDevices[0], add: false };
  // Anna asks first, while the device is still booked; her failure must leave it there for the
  // request of Miriam.
  expect(await anna.ask('/voip/settings', book)).toMatchObject([{ success: false }]);
  expect(await miriam.ask('/voip/settings', book)).toMatchObject([
    { teamInfos: [{ bookedIn: false, bookedDevices: [] }] },
    { success: true },
  ]);
});

it('keeps the sounds that people upload, each for its owner', async () => {
  const server = new Server({ port: 0 });
  const [anna, jonas] = [logIn(server, 'anna'), logIn(server, 'jonas')];
  const watch = { t: 'VoipSettingsInfoRequest', ns: true };
  for (const one of [anna, jonas]) await one.ask('/voip/settings', watch, true);
  const add = (file: { name: string; mimeType: string }) => {
    // Both files hold the same single byte, so name and type are all that tells them apart.
    const { id } = server.files.add({ ...file, content: new Uint8Array(1) });
    const request = { t: 'VoipSettingsCreateUserNotificationSoundRequest', name: 'Gong', mimeDocumentId: id };
    return anna.ask('/voip/settings', request);
  };
  expect(await add({ name: 'a.txt', mimeType: 'text/plain' })).toMatchObject([{ success: false }]);
  const [sounds] = (await add({ name: 'gong.wav', mimeType: 'audio/wav' })) as [{ so: { id: number }[] }];
  expect(sounds).toMatchObject({ so: [{ n: 'Gong' }] });
  const remove = {
    t: 'VoipSettingsDeleteUserNotificationSoundRequest',
    userNotificationSoundId: sounds.so[0]!.id,
  };
  // The sound has to survive this attempt, or Anna could not delete it afterwards.
  expect(await jonas.ask('/voip/settings', remove)).toMatchObject([{ success: false }]);
  expect(await anna.ask('/voip/settings', remove)).toMatchObject([{}, { success: true }]);
});

it('lets people set up a second factor and log out a lost device, their own ones only', async () => {
  const server = new Server({ port: 0 });
  const logInAs = createAskers(server);
  // Jonas logs in twice, and the second login plays the lost device. With David that makes three
  // logins.
  const [jonas, , david] = [logInAs('jonas'), logInAs('jonas'), logInAs('david')];
  const { userId } = server.logins.findAccount('jonas')!.user;
  const create = DaoUpdateRequest.of({
    requestType: 'Create',
    createEntityName: 'UserOtpAuthenticationMethod',
    updateData: UserOtpAuthenticationMethod.of({ userId, name: 'Telefon' }),
    updateFields: ['userId', 'name'],
  });
  const path = '/access/userOtpAuthenticationMethod/update';
  expect(await david(path, create)).toMatchObject([{ error: 'ACCESS_DENIED' }]);
  expect(await jonas(path, create)).toMatchObject([{ success: true }]);

  type Answer = { readonly full: UserAuthenticatedDeviceRow[] };
  const [rows] = await jonas<Answer>('/access/userAuthenticatedDevice/rowQuery', new DaoQueryRequest());
  // The row that is not marked as current is the other login of Jonas, since the first one is
  // asking.
  const lost = rows!.full.find(({ currentDevice }) => !currentDevice)!.userAuthenticatedDevice!;
  const forget = ResetAuthenticatedDevicesRequest.of({ ids: [lost.deviceId] });
  await david('/access/user/action', forget);
  // The answer to David is not looked at; what counts is that all three logins are still there.
  expect(server.logins.all()).toHaveLength(3);
  await jonas('/access/user/action', forget);
  expect(server.logins.all()).toHaveLength(2);
});
