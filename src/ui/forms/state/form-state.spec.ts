import { describe, expect, it } from 'vitest';
import { Company, Tenant } from '#api/messages/contacts';
import { NumberListFieldList } from '#api/messages/field-lists';
import { Dialplan, DialplanDetails, NumberList, ParentDialplan } from '#api/messages/numbers';
import { FieldTypes } from '../contract/field-types';
import { describeFields, field, key, unique } from '../contract/fields';
import { type FormContent, FormState } from './form-state';

const fields = describeFields(NumberList, NumberListFieldList, {
  id: key,
  name: unique(FieldTypes.StringNotNull(100), 'ApiWrite'),
  companyId: field(FieldTypes.LookupNull(Company), 'ApiWriteAll'),
  tenantId: FieldTypes.LookupNull(Tenant),
  plaintextNumbers: FieldTypes.StringNull(),
  parentsIds: FieldTypes.Set(FieldTypes.LookupNull(NumberList)),
});

const blocked = NumberList.of({ id: 1, name: 'Blocked', parentsIds: [4, 5], companyId: 7 });
const friends = NumberList.of({ id: 2, name: 'Friends', parentsIds: [5, 4], companyId: 8 });

function open(objects: readonly NumberList[], content: Partial<FormContent<NumberList>> = {}) {
  const form = new FormState<NumberList>({ fields, objects, editAllowed: true, ...content });
  form.setMode('Modify');
  form.show(...[...fields.byField.keys()].map((path) => ({ path })));
  return form;
}
const sent = (form: FormState<NumberList>) => form.changes().updateFields;

describe('a form', () => {
  it('sends what was changed, and nothing that was changed back', () => {
    const form = open([blocked]);
    form.field('name').set('Robots');
    form.field('plaintextNumbers').set('123');
    form.field('parentsIds').set([5, 4]);
    expect(sent(form)).toEqual(['name', 'plaintextNumbers']);
    expect(form.changes().updateData).toMatchObject({ id: 1, name: 'Robots', plaintextNumbers: '123' });
    form.field('name').set('Blocked');
    form.field('plaintextNumbers').set('  ');
    expect(sent(form)).toEqual([]);
    expect(blocked.name).toBe('Blocked');
  });

  it('shows what arrives from the server, except where somebody is writing', () => {
    const form = open([blocked]);
    form.field('name').set('Robots');
    form.content.update((content) => ({
      ...content,
      objects: [NumberList.of({ id: 1, name: 'Spam', plaintextNumbers: '110' })],
    }));
    expect([form.value('name'), form.value('plaintextNumbers')]).toEqual(['Robots', '110']);
    form.field('name').reset();
    expect(form.value('name')).toBe('Spam');
  });

  it('shows what the server has to whoever may no longer change it, and the changes again to whoever may', () => {
    const form = open([blocked]);
    form.field('name').set('Robots');
    const allow = (editAllowed: boolean) => {
      form.content.update((content) => ({ ...content, editAllowed }));
      return [form.value('name'), form.isBarred()];
    };
    expect([allow(false), allow(true)]).toEqual([
      ['Blocked', true],
      ['Robots', false],
    ]);
  });

  it('is outdated by what can be changed in it, not by when somebody has used it last', () => {
    const used = describeFields(NumberList, {}, {
      name: FieldTypes.StringNotNull(100),
      lastUse: FieldTypes.DateTimeNull,
    } as never);
    const form = new FormState<object>({ fields: used, objects: [{ name: 'Blocked' }], editAllowed: true });
    form.setMode('Modify');
    const isOutdatedBy = (changes: object) => form.isOutdatedBy([{ name: 'Blocked', ...changes }]);
    expect([isOutdatedBy({ lastUse: new Date() }), isOutdatedBy({ name: 'Spam' })]).toEqual([false, true]);
  });

  it('keeps what others have written in another language meanwhile', () => {
    const translated = describeFields(NumberList, {}, { name: FieldTypes.I18N } as never);
    const contentOf = (de: string, en: string) => {
      const objects = [
        {
          name_i18n: new Map([
            ['de', de],
            ['en', en],
          ]),
        },
      ];
      return { fields: translated, objects, editAllowed: true };
    };
    const form = new FormState<object>(contentOf('Interessent', 'Prospect'));
    form.setMode('Modify');
    form.field('name').set(
      new Map([
        ['de', 'Interessent'],
        ['en', 'Lead'],
      ]),
    );
    form.receive(contentOf('Anfrage', 'Prospect'));
    expect(form.field('name').value()).toEqual(
      new Map([
        ['de', 'Anfrage'],
        ['en', 'Lead'],
      ]),
    );
  });

  it('knows a field as the present entity has it, whatever was shown before', () => {
    const form = open([blocked], { fields: describeFields(NumberList, {}, { id: key }) });
    const [company, parents] = [form.field('companyId'), form.field('parentsIds')];
    expect([company.type, parents.description]).toEqual([undefined, undefined]);
    form.receive({ fields, objects: [friends], editAllowed: true });
    expect([company.type, parents.description]).toEqual([
      fields.find('companyId')?.type,
      fields.find('parentsIds'),
    ]);
  });

  it('refuses to be saved until all fields in sight are right', () => {
    const form = open([NumberList.of({ id: 1, name: 'Blocked' })]);
    const name = form.field('name');
    expect(name.errors()).toBeUndefined();
    name.set('');
    expect([form.check(), name.errors()]).toEqual([false, { required: true }]);
    name.set('x'.repeat(100));
    expect(name.errors()).toEqual({ valueTooLong: 99 });
    name.set('Robots');
    expect(form.check()).toBe(true);
    name.refuse({ notANumber: true });
    expect(form.check()).toBe(false);
  });

  it('asks the screen too, which may fail itself', () => {
    const customValidatorByFieldName = {
      name: (value: unknown) => (value === 'Robots' ? (['taken', 3] as const) : undefined),
      companyId: () => {
        throw new Error('broken');
      },
    };
    const form = new FormState<NumberList>(
      { fields, objects: [blocked], editAllowed: true },
      customValidatorByFieldName,
    );
    form.setMode('Modify');
    form.field('name').set('Robots');
    expect(form.check()).toBe(false);
    expect(form.field('name').errors()).toEqual({ customWithArgs: { key: 'taken', args: [3] } });
    expect(form.field('companyId').errors()).toEqual({ custom: 'validationError.internal' });
  });

  it('of several entities shows what they have in common, and changes only what is chosen', () => {
    const form = open([blocked, friends]);
    expect([form.value('companyId'), form.field('companyId').alternatives()]).toEqual([undefined, [7, 8]]);
    expect(form.value('parentsIds')).toEqual([4, 5]);
    expect(form.field('name').visible()).toBe(false);
    expect(form.check()).toBe(true);

    form.field('companyId').set(7);
    form.field('parentsIds').set([4, 5, 6]);
    form.field('parentsIds').setAction('Extend');
    expect(form.value('parentsIds')).toEqual([6]);
    const { fieldHints, updateFields } = form.changes();
    expect(updateFields).toEqual(['companyId', 'parentsIds']);
    expect([...(fieldHints ?? [])]).toMatchObject([
      ['parentsIds', { extendCollection: true, removeFromCollection: false }],
    ]);
  });

  it.each([
    ['what only some of them have', [4, 5], [4], [9], [4, 5]],
    ['nothing that was chosen again', [4, 5], [4], [4, 9], [5]],
    ['nothing that stood in the field, as all have it', [4, 5], [5, 4], [4], []],
  ])(
    'of several entities names what their lists lose to the chosen values: %s',
    (_, one, other, chosen, lost) => {
      const form = open([
        NumberList.of({ ...blocked, parentsIds: one }),
        NumberList.of({ ...friends, parentsIds: other }),
      ]);
      const parents = form.field('parentsIds');
      parents.set(chosen);
      expect(parents.replaced()).toEqual(lost);
      parents.setAction('Extend');
      expect(parents.replaced()).toEqual([]);
    },
  );

  it('takes away from several entities only what was chosen for it, even if it is all that they have', () => {
    const form = open([blocked, friends]);
    const parents = form.field('parentsIds');
    parents.setAction('Remove');
    expect([parents.value(), sent(form)]).toEqual([[], []]);
    parents.set([4, 5]);
    expect([form.changes().updateData.parentsIds, sent(form)]).toEqual([[4, 5], ['parentsIds']]);
  });

  it.each([
    ['Extend', [6], [4, 5, 6]],
    ['Remove', [5], [4]],
  ] as const)('shows a whole list once only one entity is left: %s', (action, chosen, whole) => {
    const form = open([blocked, friends]);
    form.field('parentsIds').setAction(action);
    form.field('parentsIds').set(chosen);
    form.content.update((content) => ({ ...content, objects: [blocked] }));
    form.settleActions();
    expect(form.value('parentsIds')).toEqual(whole);
    expect(form.changes().fieldHints).toBeUndefined();
  });

  it('sends a new entity with all that it began with', () => {
    const form = open([NumberList.of({ tenantId: 3, numberListType: 'Block' })], {
      allowedWriteFields: new Set(['tenantId', 'name']),
    });
    form.setMode('Create');
    form.field('name').set('Robots');
    expect(sent(form)).toEqual(['tenantId', 'name']);
  });

  it('lets nobody change or see more than they may', () => {
    const form = open([blocked], {
      allowedReadFields: new Set(['name', 'companyId']),
      allowedWriteFields: new Set(['name']),
    });
    const state = (path: string) => [form.field(path).visible(), form.field(path).disabled()];
    expect(['name', 'companyId', 'tenantId'].map(state)).toEqual([
      [true, false],
      [true, true],
      [false, true],
    ]);
    form.content.update((content) => ({ ...content, editAllowed: false }));
    expect(form.mode()).toBe('View');
  });
});

it('what is inside other objects and lists is changed in place', () => {
  const inner = describeFields(
    Dialplan,
    {},
    { id: key, name: FieldTypes.StringNotNull(), parentsFirst: FieldTypes.BooleanNotNull },
  );
  const outer = describeFields(DialplanDetails, {}, { dialplan: FieldTypes.InlineNotNull(inner) });
  const details = DialplanDetails.of({ dialplan: Dialplan.of({ id: 1, name: 'Night' }) });
  const form = new FormState<DialplanDetails>({ fields: outer, objects: [details], editAllowed: true });
  form.setMode('Modify');
  form.field('dialplan.name').set('Day');
  expect(form.changes().updateFields).toEqual(['dialplan.name']);
  expect(form.current().dialplan).toMatchObject({ id: 1, name: 'Day' });
  expect(details.dialplan?.name).toBe('Night');
  form.resetAll();
  form.setMode('Create');
  expect(form.changes().updateFields).toEqual(['dialplan.name']);
});

it('one field of a row goes back to what it was, wherever the row stands by now', () => {
  const row = describeFields(ParentDialplan, {}, { parentId: FieldTypes.IntNotNull() });
  const plan = describeFields(
    Dialplan,
    {},
    { parentDialplans: FieldTypes.List(FieldTypes.InlineNotNull(row)) },
  );
  const rows = [1, 2, 3].map((parentId) => ParentDialplan.of({ parentId }));
  const form = new FormState<Dialplan>({
    fields: plan,
    objects: [Dialplan.of({ parentDialplans: rows.slice(0, 2) })],
    editAllowed: true,
  });
  form.setMode('Modify');
  const list = form.field<readonly ParentDialplan[]>('parentDialplans');
  list.set(rows.toReversed());
  list.setOrigins([undefined, 1, 0]);
  const parents = [0, 1, 2].map((at) => form.field(`parentDialplans[${at}].parentId`));
  for (const parent of parents) parent.set(9);
  expect(parents.map((parent) => parent.modified())).toEqual([false, true, true]);
  for (const parent of parents) parent.reset();
  expect(list.value()?.map(({ parentId }) => parentId)).toEqual([9, 2, 1]);
});
