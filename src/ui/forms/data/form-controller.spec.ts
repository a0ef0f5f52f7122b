import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiClientError } from '#api/contract/api-client-error';
import {
  type DaoUpdateRequest,
  DaoUpdateResponse,
  EntityDisplay,
  FieldErrors,
  UpdateError,
  UpdateErrors,
} from '#api/messages/data-access';
import { NumberList } from '#api/messages/numbers';
import { FieldTypes } from '../contract/field-types';
import { describeFields, key } from '../contract/fields';
import { ListDetailSettings, type ListResult } from '../contract/list-details';
import { FormController } from './form-controller';

const fields = describeFields(
  NumberList,
  { ApiWrite: 'ApiWrite' },
  {
    id: key,
    name: FieldTypes.StringNotNull(50),
    companyId: FieldTypes.IntNull(),
    parentsIds: FieldTypes.Set(FieldTypes.LookupNull(NumberList)),
  },
);
const answer = (...list: NumberList[]): ListResult<NumberList> => ({
  list,
  firstResult: 0,
  totalResults: list.length,
  security: {
    globalAccessRights: 'ReadWriteDelete',
    getAccessRightsFor: () => 'ReadWriteDelete',
    getFieldListsFor: () => ['ApiWrite'],
    getWriteFieldListsFor: () => ['ApiWrite'],
    createEntityNames: ['NumberList'],
  },
});
const robots = NumberList.of({ id: 1, name: 'Robots' });

let server: Subject<ListResult<NumberList>>;
let respond: (request: DaoUpdateRequest) => Promise<DaoUpdateResponse>;
const update = vi.fn((request: DaoUpdateRequest) => respond(request));

beforeEach(() => {
  server = new Subject();
  respond = async () => DaoUpdateResponse.of({ success: true, ids: [1] });
  update.mockClear();
});
afterEach(() => TestBed.resetTestingModule());

function open(settings: ListDetailSettings) {
  const controller = TestBed.runInInjectionContext(
    () =>
      new FormController<NumberList>(signal(settings), {
        observe: () => server,
        update,
        getId: ({ id }) => id,
        nameOf: ({ name }) => name,
        fieldsOf: () => fields,
        newInstance: () => new NumberList(),
        copyOf: ({ objects: [template] }) => NumberList.of({ ...template, id: 0 }),
      }),
  );
  TestBed.tick();
  return controller;
}

it('saves what was changed, once, and shows it before the server repeats it', async () => {
  const controller = open(ListDetailSettings.details([1], 'Modify'));
  const { form } = controller;
  server.next(answer(robots));
  form.field('name').set('Friends');
  expect(await Promise.all([controller.save(), controller.save()])).toEqual([true, false]);
  expect(update).toHaveBeenCalledOnce();
  expect(update.mock.lastCall?.[0]).toMatchObject({
    requestType: 'Update',
    ids: [1],
    updateFields: ['name'],
  });
  TestBed.tick();
  expect([form.mode(), form.modified(), form.value('name')]).toEqual(['View', false, 'Friends']);
});

it('leaves what the user wrote in place when the server refuses it', async () => {
  const controller = open(ListDetailSettings.details([1], 'Modify'));
  const { form } = controller;
  server.next(answer(robots));
  form.field('name').set('Friends');
  const errors = UpdateErrors.of({ errors: [UpdateError.of({ message: 'taken' })] });
  respond = async () =>
    DaoUpdateResponse.of({
      fieldErrors: new Map([['1', FieldErrors.of({ fieldErrors: new Map([['name', errors]]) })]]),
    });
  expect(await controller.save()).toBe(false);
  expect([form.mode(), form.processing(), form.value('name')]).toEqual(['Modify', false, 'Friends']);
  expect(form.field('name').serverErrors()).toMatchObject([{ message: 'taken' }]);

  respond = async () => {
    throw new ApiClientError('Timeout');
  };
  expect(await controller.save()).toBe(false);
  expect(form.errors().request?.type).toBe('Timeout');

  // What is new may be there by now, and would be there twice.
  const creation = open(ListDetailSettings.create('NumberList'));
  server.next(answer());
  creation.form.field('name').set('Friends');
  expect([await creation.save(), creation.form.errors().global]).toEqual([
    false,
    [{ message: 'form.maybeSaved' }],
  ]);
});

it('says of which entities an error is, and what stands in the way', async () => {
  const controller = open(ListDetailSettings.details([1, 2, 3], 'Modify'));
  const { form } = controller;
  server.next(
    answer(...['Robots', 'Friends', 'Spam'].map((name, at) => NumberList.of({ id: at + 1, name }))),
  );
  form.field('companyId').set(5);
  const refuse = (...messages: string[]) =>
    FieldErrors.of({
      fieldErrors: new Map([
        ['companyId', UpdateErrors.of({ errors: messages.map((message) => UpdateError.of({ message })) })],
      ]),
    });
  respond = async () =>
    DaoUpdateResponse.of({
      fieldErrors: new Map([
        ['1', refuse('taken')],
        ['2', refuse('taken')],
        ['3', refuse()],
      ]),
      dependendData: [EntityDisplay.of({ id: 8, fullDisplay: 'Front door' })],
    });
  expect(await controller.save()).toBe(false);
  expect(form.field('companyId').serverErrors()).toMatchObject([
    { message: 'taken', subjects: ['Robots', 'Friends'] },
    { message: undefined, subjects: ['Spam'] },
  ]);
  expect(form.errors().dependents).toMatchObject([{ fullDisplay: 'Front door' }]);
});

it('begins a new entity as a copy of another, undisturbed by changes to that one', async () => {
  const controller = open({ ...ListDetailSettings.create('NumberList'), selectedIds: [1] });
  const { form } = controller;
  server.next(answer(robots));
  form.field('companyId').set(5);
  server.next(answer(NumberList.of({ id: 1, name: 'Spam' })));
  respond = async () => DaoUpdateResponse.of({ success: true, ids: [9] });
  expect(await controller.save()).toBe(true);
  expect(update.mock.lastCall?.[0]).toMatchObject({
    requestType: 'Create',
    createEntityName: 'NumberList',
    templateEntityId: 1,
    ids: undefined,
    updateFields: ['name', 'companyId'],
    updateData: { name: 'Robots', companyId: 5 },
  });
  expect(controller.settings()).toMatchObject({ selectedIds: [9], formMode: 'View' });
});

it('tells when others change or delete what is being changed', () => {
  const controller = open(ListDetailSettings.details([1], 'Modify'));
  server.next(answer(robots));
  controller.form.field('name').set('Friends');
  server.next(answer(NumberList.of({ id: 1, name: 'Robots', companyId: 3 })));
  expect([controller.remoteChange(), controller.form.value('companyId')]).toEqual([true, 3]);
  server.next(answer());
  expect(controller.isGone()).toBe(true);
});

it('leaves in a list what others have changed in it meanwhile', async () => {
  const controller = open(ListDetailSettings.details([1], 'Modify'));
  const parents = (...parentsIds: number[]) => answer(NumberList.of({ id: 1, name: 'Robots', parentsIds }));
  server.next(parents(5, 6, 7));
  controller.form.field('parentsIds').set([5, 7, 8]);
  server.next(parents(6, 7, 9));
  await controller.save();
  expect(update.mock.lastCall?.[0].updateData).toMatchObject({ parentsIds: [7, 8, 9] });
});

it('goes on adding to lists when somebody else deletes one of the entities', () => {
  const controller = open(ListDetailSettings.details([1, 2, 3], 'Modify'));
  const each = (id: number) => NumberList.of({ id, parentsIds: [id + 4] });
  server.next(answer(each(1), each(2), each(3)));
  controller.form.field('parentsIds').setAction('Extend');
  controller.form.field('parentsIds').set([9]);
  server.next(answer(each(1), each(2)));
  expect(controller.settings().selectedIds).toEqual([1, 2]);
  TestBed.tick();
  server.next(answer(each(1), each(2)));
  expect([...(controller.form.changes().fieldHints ?? [])]).toMatchObject([
    ['parentsIds', { extendCollection: true }],
  ]);
});
