import { describe, expect, it } from 'vitest';
import { id, list, Message, Text, text } from '../../src/api/codec/fields';
import {
  AdvancedQueryField,
  AdvancedQueryList,
  DaoFetchRequest,
  DaoQueryRequest,
  DaoUpdateFieldHint,
  DaoUpdateRequest,
  OrderField,
} from '../../src/api/messages/data-access';
import { type Content, ErrorMessage, Query, QueryContent } from '../../src/api/messages/envelope';
import { Logins } from '../company/logins';
import { Conversation } from '../queries/conversation';
import { entityHandlers } from './paths';
import { EntityStore } from './store';

class Town extends Message {
  static override className = 'Town';
  id = id('id', 2);
  name = text('name', 3);
  people = list(Text, 'people', 4);
}

function setUp(user = 'lena') {
  const store = new EntityStore();
  const towns = ['Bremen', 'Aachen', 'Zürich'].map((name) =>
    store.put('Town', Town.of({ name, people: ['Ada'] })),
  );
  const handlers = entityHandlers(store, {
    kind: 'Town',
    query: '/town',
    update: '/town/update',
    create: { Town },
    validate: (town) => ((town as Town).name ? undefined : { name: 'A town needs a name.' }),
  });

  const heard: unknown[] = [];
  const login = new Logins(() => undefined).login({ user, password: 'secret' });
  const asker = { uuid: '', login: typeof login === 'string' ? undefined : login };
  const conversation = new Conversation(asker, new Map(handlers), (message) =>
    heard.push(message instanceof QueryContent ? message.content : message),
  );
  const ask = async (path: string, content: Content, subscribe = false) => {
    conversation.onMessage(Query.of({ queryId: heard.length, path, content, subscribe }));
    await Promise.resolve();
    return heard.at(-1);
  };
  return { store, towns, ask, heard };
}

const named = (...names: string[]) => names.map((name) => expect.objectContaining({ name }));
const condition = (operator: AdvancedQueryField['operator'], value: string) =>
  AdvancedQueryField.of({ fieldPath: 'name', operator, value });

describe('entities', () => {
  it.each<[string, Parameters<typeof DaoQueryRequest.of<DaoQueryRequest>>[0], string[]]>([
    ['by a word in any field', { searchQuery: 'ADA brem' }, ['Bremen']],
    [
      'in order',
      { orderFields: [OrderField.of({ name: 'name', desc: true })] },
      ['Zürich', 'Bremen', 'Aachen'],
    ],
    [
      'by page',
      { orderFields: [OrderField.of({ name: 'name' })], firstResult: 1, maxResults: 1 },
      ['Bremen'],
    ],
    [
      'by conditions',
      {
        advancedQuery: AdvancedQueryList.of({
          and: true,
          queries: [condition('InsensitiveContains', 'CH'), condition('NotStartsWith', 'Z')],
        }),
      },
      ['Aachen'],
    ],
  ])('are found %s', async (_, request, names) => {
    const { ask } = setUp();
    expect(await ask('/town', DaoQueryRequest.of(request))).toMatchObject({ full: named(...names) });
  });

  it('are fetched by id, and the missing ones named', async () => {
    const { towns, ask } = setUp();
    const ids = new Map([
      [String(towns[1]!.id), 0],
      ['7', 0],
    ]);
    expect(await ask('/town', DaoFetchRequest.of({ ids }))).toMatchObject({
      updates: named('Aachen'),
      notFounds: ['7'],
    });
  });

  it('reach subscribers as changed rows', async () => {
    const { store, towns, ask, heard } = setUp();
    await ask('/town', DaoQueryRequest.of({ enableChangedUpdates: true }), true);
    store.put('Town', Town.of({ ...towns[1], name: 'Aix' }));
    store.remove('Town', towns[0]!.id!);
    expect(heard.slice(1)).toMatchObject([
      { full: undefined, changed: [{ index: 1, entity: { name: 'Aix' } }] },
      {
        changed: [
          { index: 0, entity: { name: 'Aix' } },
          { index: 1, entity: { name: 'Zürich' } },
          { index: 2 },
        ],
      },
    ]);
  });

  it('are created, changed and deleted, but never left invalid', async () => {
    const { store, towns, ask } = setUp();
    const [bremen] = towns;
    const update = (fields: Parameters<typeof DaoUpdateRequest.of<DaoUpdateRequest>>[0]) =>
      ask('/town/update', DaoUpdateRequest.of(fields));

    await update({
      requestType: 'Create',
      createEntityName: 'Town',
      updateData: Town.of({ name: 'Ulm', people: ['Ben'] }),
      updateFields: ['name'],
    });
    await update({
      requestType: 'Update',
      ids: [bremen!.id!],
      updateData: Town.of({ people: ['Ben'] }),
      updateFields: ['people'],
      fieldHints: new Map([['people', DaoUpdateFieldHint.of({ extendCollection: true })]]),
    });
    await update({ requestType: 'Delete', ids: [towns[2]!.id!] });
    const refused = await update({
      requestType: 'Update',
      ids: [bremen!.id!],
      updateData: new Town(),
      updateFields: ['name'],
    });
    expect(refused).toMatchObject({
      success: false,
      fieldErrors: new Map([[String(bremen!.id), expect.anything()]]),
    });
    expect(store.all('Town')).toMatchObject([
      { name: 'Bremen', people: ['Ada', 'Ben'] },
      { name: 'Aachen' },
      { name: 'Ulm', people: undefined },
    ]);
  });

  it('are changed by administrators only', async () => {
    const { store, towns, ask } = setUp('anna');
    const request = DaoUpdateRequest.of({ requestType: 'Delete', ids: [towns[0]!.id!] });
    expect(await ask('/town/update', request)).toBeInstanceOf(ErrorMessage);
    expect(store.all('Town')).toHaveLength(3);
  });
});
