import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DaoQueryRequest, type DaoQueryResponse } from '#api/messages/data-access';
import { type VoipCallRow, VoipCallRowRequest } from '#api/messages/voip-calls';
import { createAskers } from '../queries/testing';
import { Server } from '../server';
import { groupId, locationId, phoneId, routeId } from './ids';

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 10, 12, 14) }));
afterEach(() => void vi.useRealTimers());

const [jonas, lena, paul] = [{ id: 102 }, { id: 103 }, { id: 110 }];
const groupIds = [groupId('Vertrieb')];
const all = ['Clara', 'Anna', 'Jonas', 'Nele', 'Lena → Paul', 'Ruth'];
const today = new Date(2026, 10, 12);
const yesterday = new Date(2026, 10, 11);

it.each<[string, Partial<VoipCallRowRequest>, string[]]>([
  ['of the one who asks', { personalDirectionType: 'Mine' }, ['Anna']],
  ['of her group', { personalDirectionType: 'Groups' }, ['Anna', 'Jonas', 'Lena → Paul']],
  ['of the company', { personalDirectionType: 'Company' }, all],
  ['of somebody else', { personId: paul.id }, ['Jonas', 'Lena → Paul']],
  ['that a group made', { groupIds, groupDirection: 'Source' }, []],
  ['that began with a device', { deviceId: phoneId(jonas), deviceDirection: 'InitialTarget' }, ['Jonas']],
  ['that ended on a line', { routeId: routeId(jonas), routeDirection: 'LastTarget' }, []],
  ['from a line', { routeId: routeId(lena), routeDirection: 'Source' }, ['Lena → Paul']],
  ['from a place', { locationId, routeDirection: 'Source' }, ['Lena → Paul']],
  ['for a project', { projectCode: 'P-2040' }, ['Lena → Paul']],
  ['of a day', { startDate: today, endDate: today }, all],
  ['of the day before', { endDate: yesterday }, []],
])('finds the calls %s', async (_, filter, expected) => {
  const ask = createAskers(new Server({ port: 0 }))('anna');
  const request = DaoQueryRequest.of({ request: VoipCallRowRequest.of(filter) });
  const [answer] = await ask<DaoQueryResponse>('/voip/voipCall/rowQuery', request);
  const firstName = (name = '') => name.split(' ')[0];
  const described = (answer!.full as VoipCallRow[]).map(({ sourceParticipant, targetParticipants }) =>
    [sourceParticipant?.displayName, targetParticipants?.[0]?.displayName]
      .filter(Boolean)
      .map(firstName)
      .join(' → '),
  );
  expect(described).toEqual(expected);
});
