import { beforeEach, expect, test, vi } from 'vitest';
import { ApiClientServiceImpl } from '../client/api-client-service';
import { FakeServer } from '../client/testing';
import { ApiConverterService } from '../codec/api-converter-service';
import type { MessageClass } from '../codec/message';
import { ProtobufApiMessageConverter } from '../codec/protobuf-api-message-converter';
import { sampleOf } from '../codec/testing';
import { ApiClientError } from '../contract/api-client-error';
import { DaoUpdateRequest } from '../contract/entities';
import { Response } from '../contract/envelope';
import type { Message } from '../contract/messages';
import { Person } from '../messages/contacts';
import {
  DaoQueryRequest,
  DaoQueryResponse,
  EntityDisplay,
  ResponseListUpdate,
} from '../messages/data-access';
import { DeviceRequest } from '../messages/device-administration';
import { Device } from '../messages/devices';
import { RouteRequest } from '../messages/route-administration';
import { User, type UserRow } from '../messages/users';
import { defaultConnectionSettings } from '../transport/settings';
import {
  DocuDialPlanRowClientService,
  DocuDialplanEntryClientService,
  type DocuSampleData,
  DocuUserRowClientService,
} from './documentation';
import * as entities from './entities';
import * as functions from './functions';
import * as secondFactor from './multifactor-authentication';
import * as organisation from './organisation';
import * as otherDevice from './third-party-login';
import * as security from './user-security';

/** Whatever a service expects as an answer. */
const answers = vi.hoisted(() => new Set<unknown>());
vi.mock('../client/checks', async (original) => {
  const checks = await original<typeof import('../client/checks')>();
  const isA: typeof checks.isA = (...types) => {
    for (const type of types) answers.add(type);
    return checks.isA(...types);
  };
  return { ...checks, isA };
});

const { DeviceClientService } = entities;
const { PresenceClientService } = functions;
const clientServices = [entities, functions, organisation, secondFactor, otherDevice, security].flatMap(
  (services) => Object.values(services),
);

let server: FakeServer;
let api: ApiClientServiceImpl;

beforeEach(() => {
  server = new FakeServer();
  api = new ApiClientServiceImpl(server, defaultConnectionSettings);
  api.connect();
  server.current.logIn();
});

const sent = () => vi.waitFor(() => expect(server.current.sent).not.toEqual([]));

test('every service names itself as it is injected', () => {
  const names = clientServices.map((type) => [type.name, new type(api).name]);
  expect(names.length).toBeGreaterThan(40);
  for (const [className, name] of names) expect(name).toBe(className);
});

test('every answer can be read, in JSON and in the binary form', () => {
  for (const type of clientServices) new type(api);
  expect(answers.size).toBeGreaterThan(70);
  const [json, binary] = [new ApiConverterService(), new ProtobufApiMessageConverter()];
  for (const type of answers as Set<MessageClass>) {
    const answer = Response.of({ queryId: 7, status: 'Success', content: sampleOf(type) });
    expect(json.fromJsonStr(json.toJsonStr(answer)), type.className).toStrictEqual(answer);
    expect(binary.convertFromApiMessage(binary.convertToApiMessage(answer))).toStrictEqual(answer);
  }
});

test('sends only requests for its own entity', async () => {
  const devices = new DeviceClientService(api);
  const foreign = DaoQueryRequest.of({ request: new RouteRequest() });
  await expect(devices.query(foreign)).rejects.toBe('InvalidQuery');
  await expect(devices.update(DaoUpdateRequest.of({ request: new RouteRequest() }))).rejects.toBe(
    'InvalidQuery',
  );
  const failed = vi.fn();
  devices.observeQuery(foreign).subscribe({ error: failed });
  expect(failed).toHaveBeenCalledWith('InvalidQuery');
  expect(server.current.sent).toEqual([]);

  const answer = devices.query(DaoQueryRequest.of({ request: new DeviceRequest() }));
  await sent();
  server.current.answer('/voip/device/query', DaoQueryResponse.of({ fullCount: 3 }));
  expect(await answer).toMatchObject({ fullCount: 3 });
});

const device = (name: string) => Device.of({ name });
const names = ({ full }: DaoQueryResponse) => full?.map((row) => (row as Device).name);

test('a subscribed list is always whole, also in the next session', async () => {
  const request = new DaoQueryRequest();
  const devices = new DeviceClientService(api);
  const lists: DaoQueryResponse[] = [];
  api.permanentSubscription(() => devices.observeQuery(request)).subscribe((list) => lists.push(list));
  const path = '/voip/device/query';
  const push = (answer: DaoQueryResponse) => server.current.answer(path, answer, { sub: true });
  const change = (index: number, entity?: Message) => ResponseListUpdate.of({ index, entity });

  await sent();
  expect(server.current.sent[0]).toMatchObject({ sub: true, c: { ecu: true } });
  expect(request.enableChangedUpdates).toBe(false);
  push(DaoQueryResponse.of({ full: ['A', 'B', 'C'].map(device) }));
  push(DaoQueryResponse.of({ changed: [change(0, device('X')), change(2)], fullCount: 2 }));
  // Whoever shows a list may change its rows.
  (lists[1]!.full![0] as Device).name = 'edited';
  push(DaoQueryResponse.of({ changed: [] }));

  server.current.logIn('session-2');
  await vi.waitFor(() => expect(server.current.sent).toHaveLength(2));
  push(DaoQueryResponse.of({ full: [device('D')] }));
  push(DaoQueryResponse.of({ changed: [change(1, device('E'))] }));
  expect(lists.map(names)).toEqual([['A', 'B', 'C'], ['edited', 'B'], ['X', 'B'], ['D'], ['D', 'E']]);
  expect(lists[1]).toMatchObject({ changed: undefined, fullCount: 2 });
});

test('changes without a list before them end the subscription', async () => {
  const failed = vi.fn<(error: unknown) => void>();
  new DeviceClientService(api).observeQuery(new DaoQueryRequest()).subscribe({ error: failed });
  await sent();
  server.current.answer('/voip/device/query', DaoQueryResponse.of({ changed: [] }), { sub: true });
  const error = failed.mock.calls[0]![0];
  expect(error).toBeInstanceOf(ApiClientError);
  expect(String(error)).toContain('previous data is not defined');
});

test('a subscription can begin with several contents', async () => {
  new PresenceClientService(api).observePersonPhoneStatus('one', 'two', 'three').subscribe();
  await vi.waitFor(() => expect(server.current.sent).toHaveLength(3));
  expect(server.current.sent.map(({ c, l }) => [c, l])).toEqual([
    ['one', false],
    ['two', false],
    ['three', true],
  ]);
});

test.each<[string | undefined, number]>([
  [undefined, 2],
  ['1', 2],
  ['2', 4],
  ['3', 5],
  ['else', 2],
])('the documentation shows its examples for the search "%s"', (searchQuery, count) => {
  const samples: DocuSampleData = {
    getApiClass: (key) => device(key),
    getEntityDisplay: (key) => EntityDisplay.of({ fullDisplay: key }),
  };
  const answers: DaoQueryResponse[] = [];
  const entries = new DocuDialplanEntryClientService(api, samples);
  entries.observeQuery(DaoQueryRequest.of({ searchQuery })).subscribe((answer) => answers.push(answer));
  new DocuDialPlanRowClientService(api, samples).observeQuery().subscribe((answer) => answers.push(answer));
  expect(
    answers.map(({ full, referenced, fullCount }) => [full?.length, referenced?.length, fullCount]),
  ).toEqual([
    [count, count, count],
    [4, 5, 4],
  ]);
});

test('the documentation shows two users with the company they belong to', () => {
  const samples: DocuSampleData = {
    getApiClass: (key) =>
      key.startsWith('user') ? User.of({ loginName: key }) : Person.of({ firstName: key }),
    getEntityDisplay: () => EntityDisplay.of({}),
  };
  const answers: DaoQueryResponse[] = [];
  new DocuUserRowClientService(api, samples).observeQuery().subscribe((answer) => answers.push(answer));
  const [answer] = answers;
  const rows = answer?.full as UserRow[];
  expect(answer).toMatchObject({ fullCount: 2, orderField: 'loginName', createAllowedEntityNames: ['User'] });
  expect(rows.map(({ person, user }) => [person?.firstName, user?.loginName])).toEqual([
    ['person1', 'user1'],
    ['person2', 'user2'],
  ]);
});
