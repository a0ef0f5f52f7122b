/*
 * Sends requests through a conversation to the entity handlers and checks what comes back, what
 * subscribers hear and what the store then holds. Each call of setUp builds its own store, teams
 * and login, so the tests share no state. The requests go through ask, which also backs update;
 * the answers collect in heard, and the latest one is returned. Only the template test goes round
 * this and calls fromTemplate directly.
 */
import { describe, expect, it } from 'vitest';
import { Address, Person } from '#api/messages/contacts';
import {
  AdvancedQueryField,
  AdvancedQueryList,
  DaoFetchRequest,
  DaoQueryRequest,
  DaoUpdateFieldHint,
  DaoUpdateRequest,
  OrderField,
} from '#api/messages/data-access';
import { type Content, ErrorMessage, Query, QueryContent } from '#api/messages/envelope';
import { Campaign } from '#api/messages/master-data';
import { Team, TeamDetails, TeamRow } from '#api/messages/organisation';
import { PersonRoute, VoipRouteRing } from '#api/messages/routes';
import { systemClock } from '#foundation/clock';
import { Logins } from '../company/logins';
import { Conversation } from '../queries/conversation';
import { entityHandlers } from './paths';
import { EntityStore } from './store';
import { fromTemplate } from './template';

/**
 * With the type argument filled in, the first parameter of `of` is the plain object of fields, so
 * the table of searches can list requests without building messages.
 */
type Request = Parameters<typeof DaoQueryRequest.of<DaoQueryRequest>>[0];
type Update = Parameters<typeof DaoUpdateRequest.of<DaoUpdateRequest>>[0];

/**
 * The user decides what is allowed: as lena the updates go through, while anna gets an error for a
 * deletion.
 */
function setUp(user = 'lena') {
  const store = new EntityStore();
  const teams = ['Support', 'Accounts', 'Night shift'].map((name) => {
    // All three teams mention Köln, so `KOELN supp` needs its second word to leave Support alone,
    // and only Support has a phone number to find.
    const description = name === 'Support' ? 'In Köln, +49 221 4710-152' : 'In Köln';
    const team = Team.of({ name, description, personsIds: [1] });
    store.put('Team', team);
    return team;
  });
  // The `personsIds` of all teams point to her, which is why `berg` fits every team and `night`
  // has to pick one.
  store.put('Contact', Person.of({ id: 1, firstName: 'Anna', lastName: 'Berg' }));
  const handlers = entityHandlers(store, {
    name: 'Team',
    path: '/team',
    row: { type: TeamRow, field: 'team' },
    details: { type: TeamDetails, field: 'team' },
    uniqueBy: ['name'],
    // Covers only the missing name; a name that is already taken is caught by `uniqueBy`.
    validate: (team) => ((team as Team).name ? undefined : { name: 'A team needs a name.' }),
  });

  const heard: unknown[] = [];
  // This can return a string in place of a login. The asker then has no login, and setUp itself
  // does not fail.
  const login = new Logins(systemClock).login({ user, password: 'secret' });
  const asker = { uuid: '', login: typeof login === 'string' ? undefined : login };
  const conversation = new Conversation(asker, new Map(handlers), (message) =>
    heard.push(message instanceof QueryContent ? message.content : message),
  );
  const ask = async (path: string, content: Content, subscribe = false) => {
    // The count of messages heard so far serves as the query's id, so it is a new one as long as
    // the query before was answered.
    conversation.onMessage(Query.of({ queryId: heard.length, path, content, subscribe }));
    // Leaves one turn of the microtask queue for the answer. A handler that takes longer would
    // make this return an older message, or undefined if there is none.
    await Promise.resolve();
    return heard.at(-1);
  };
  const update = (fields: Update, path = '/team/update') => ask(path, DaoUpdateRequest.of(fields));
  return { store, teams, ask, update, heard };
}

/**
 * Inside `toMatchObject` an array must agree in length and order, so these lists also prove that
 * nothing else was found.
 */
const named = (...names: string[]) => names.map((name) => expect.objectContaining({ name }));
const condition = (operator: AdvancedQueryField['operator'], value: string) =>
  AdvancedQueryField.of({ fieldPath: 'name', operator, value });

describe('entities', () => {
  it.each<[string, Request, string[]]>([
    ['by words in any field', { searchQuery: 'KOELN supp' }, ['Support']],
    ['by the names of others that they mean', { searchQuery: 'berg night' }, ['Night shift']],
    ['by a number that is written otherwise', { searchQuery: '(0221) 4710 152' }, ['Support']],
    ['by name, where nobody has chosen an order', {}, ['Accounts', 'Night shift', 'Support']],
    [
      'in order',
      { orderFields: [OrderField.of({ name: 'name', desc: true })] },
      ['Support', 'Night shift', 'Accounts'],
    ],
    [
      'by page',
      { orderFields: [OrderField.of({ name: 'name' })], firstResult: 1, maxResults: 1 },
      ['Night shift'],
    ],
    [
      'by conditions',
      {
        advancedQuery: AdvancedQueryList.of({
          and: true,
          queries: [condition('InsensitiveContains', 'S'), condition('NotStartsWith', 'S')],
        }),
      },
      ['Accounts', 'Night shift'],
    ],
  ])('are found %s', async (_, request, names) => {
    const { ask } = setUp();
    expect(await ask('/team/query', DaoQueryRequest.of(request))).toMatchObject({ full: named(...names) });
  });

  it('are fetched by id, and the missing ones named', async () => {
    const { teams, ask } = setUp();
    const ids = new Map([
      [String(teams[1]!.id), 0],
      ['7', 0],
    ]);
    const answer = await ask('/team/query', DaoFetchRequest.of({ ids }));
    // Fetched entities arrive under `updates`, where a query puts its rows under `full`.
    expect(answer).toMatchObject({ updates: named('Accounts'), notFounds: ['7'] });
  });

  it('reach subscribers as changed rows', async () => {
    const { store, teams, ask, heard } = setUp();
    await ask('/team/rowQuery', DaoQueryRequest.of({ enableChangedUpdates: true }), true);
    // The copy keeps the id, so it replaces Accounts instead of adding a fourth team. Billing
    // still sorts first, and only row 0 changes.
    store.put('Team', Team.of({ ...teams[1], name: 'Billing' }));
    // Each change gets a turn of its own, because the test expects one message for each.
    await Promise.resolve();
    store.remove('Team', teams[2]!.id);
    await Promise.resolve();
    // Once Night shift is gone from Billing, Night shift, Support, position 1 holds Support and
    // position 2 holds nothing, which is told by a row without an entity.
    const row = (index: number, name: string) => ({ index, entity: { team: { name } } });
    expect(heard.slice(1)).toMatchObject([
      { full: undefined, changed: [row(0, 'Billing')] },
      { changed: [row(1, 'Support'), { index: 2, entity: undefined }] },
    ]);
  });

  it('are created, changed and deleted, but never left invalid', async () => {
    const { store, teams, update } = setUp();
    const ids = [teams[0]!.id];
    // Only `name` is listed in `updateFields`, so the description that is sent along must not
    // reach the store.
    await update({
      requestType: 'Create',
      createEntityName: 'Team',
      updateData: Team.of({ name: 'Sales', description: 'not named below' }),
      updateFields: ['name'],
    });
    // With `extendCollection` the sent [2] is added to the present [1] and gives [1, 2]; the field
    // path starts at the wrapping TeamDetails.
    await update(
      {
        requestType: 'Update',
        ids,
        updateData: TeamDetails.of({ team: Team.of({ personsIds: [2] }) }),
        updateFields: ['team.personsIds'],
        fieldHints: new Map([['team.personsIds', DaoUpdateFieldHint.of({ extendCollection: true })]]),
      },
      '/team/details/update',
    );
    await update({ requestType: 'Delete', ids: [teams[2]!.id] });
    // The first has no name and fails `validate`; the second takes the name of another team and
    // fails `uniqueBy`. Both errors come under the id of the team that was to change.
    for (const updateData of [new Team(), Team.of({ name: 'Accounts' })]) {
      expect(await update({ requestType: 'Update', ids, updateData, updateFields: ['name'] })).toMatchObject({
        success: false,
        fieldErrors: new Map([[String(ids[0]), expect.anything()]]),
      });
    }
    // Support still has its name, so the refused updates left no trace.
    expect(store.all('Team')).toMatchObject([
      { name: 'Support', personsIds: [1, 2] },
      { name: 'Accounts' },
      { name: 'Sales', description: undefined },
    ]);
  });

  it('that others need are not deleted, and it says who', async () => {
    const { store, teams, update } = setUp();
    const ids = [teams[0]!.id];
    // The deleted team is the only one in this ring, and that is what stands in the way. The next
    // test has a second team in the ring, and there the deletion succeeds.
    const ring = VoipRouteRing.of({ teamsIds: [teams[0]!.id] });
    store.put('Route', PersonRoute.of({ id: 7, name: 'Hotline', voipRouteRings: [ring] }));
    expect(await update({ requestType: 'Delete', ids })).toMatchObject({
      success: false,
      dependendData: [{ fullDisplay: 'Hotline' }],
    });
  });

  it('that are deleted leave no reference behind', async () => {
    const { store, teams, update } = setUp();
    const [support = 0, accounts = 0] = teams.map(({ id }) => id as number);
    const ring = VoipRouteRing.of({ teamsIds: [support, accounts] });
    store.put('Route', PersonRoute.of({ id: 7, voipRouteRings: [ring] }));
    store.put('Campaign', Campaign.of({ id: 8, teamId: support }));
    await update({ requestType: 'Delete', ids: [support] });
    // A list loses just the deleted id, while a single reference such as `teamId` is set to 0.
    expect(store.get('Route', 7)).toMatchObject({ voipRouteRings: [{ teamsIds: [accounts] }] });
    expect(store.get('Campaign', 8)).toMatchObject({ teamId: 0 });
  });

  // The ids, the users and the chat id belong to one person and are dropped, also inside the
  // nested address; position and phone number are carried over.
  it('begin like a template, except for what only one can have', () => {
    const personAddress = Address.of({ id: 602, phone1: '141', chatId: 'jonas' });
    const jonas = Person.of({ id: 7, position: 'Sales', usersIds: [3], personAddress });
    expect(fromTemplate(jonas)).toEqual(
      Person.of({ position: 'Sales', personAddress: Address.of({ phone1: '141' }) }),
    );
  });

  // The details wrap the team in a field, yet a client may name the team's own field with or
  // without that prefix.
  it.each(['team.name', 'name'])('that are wrapped are changed under the name %s', async (field) => {
    const { store, teams, update } = setUp();
    const updateData = TeamDetails.of({ team: Team.of({ name: 'Sales' }) });
    const ids = [teams[0]!.id];
    const request = { requestType: 'Update' as const, ids, updateData, updateFields: [field] };
    expect(await update(request, '/team/details/update')).toMatchObject({ success: true });
    expect(store.get('Team', teams[0]!.id)).toMatchObject({ name: 'Sales' });
  });

  it('are changed by administrators only', async () => {
    const { store, teams, update } = setUp('anna');
    // A missing right gives an ErrorMessage, unlike invalid data, which gives a response with
    // `success: false`.
    expect(await update({ requestType: 'Delete', ids: [teams[0]!.id] })).toBeInstanceOf(ErrorMessage);
    expect(store.all('Team')).toHaveLength(3);
  });
});
