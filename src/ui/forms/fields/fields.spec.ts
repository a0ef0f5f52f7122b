import { Component, input, signal, type Type, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen, within } from '@testing-library/dom';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Dialplan, ParentDialplan } from '#api/messages/numbers';
import { PlatformInfo } from '#foundation/contract/client';
import { TranslateHelper } from '#foundation/i18n/locale';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { PendingInput } from '#ui/widgets/pending-input';
import { englishTexts } from '#ui/widgets/testing';
import { ContentLink } from '../contract/content-link';
import type { FormGroup } from '../contract/entity-screen';
import { FieldTypes } from '../contract/field-types';
import { describeFields } from '../contract/fields';
import { FormState } from '../contract/form-state';
import { roomFields, type SampleRoom, sampleRoom } from '../samples/sample-data';
import { EntityFieldsComponent } from '../screen/entity-fields.component';
import { ErrorDisplayComponent } from './error-display.component';
import { FormStateDirective } from './form-state.directive';
import { NumberEditComponent } from './number-edit.component';
import { TextEditComponent } from './text-edit.component';

const names = ['name', 'seats', 'since', 'kind', 'numbers', 'bookable'];

@Component({ imports: [TextEditComponent], template: '<text-edit field="notes" [nullable]="false" />' })
class RemarksComponent {}

@Component({ template: 'Call {{ value() }}' })
class LinkComponent {
  readonly type = input<string>();
  readonly value = input<string>();
}

@Component({
  imports: [EntityFieldsComponent, ErrorDisplayComponent, FormStateDirective],
  template: `
    <div [cform]="form()">
      <error-display allowClose />
      <entity-fields [groups]="groups()" />
    </div>
  `,
})
class RoomsComponent {
  readonly groups = signal<readonly FormGroup<SampleRoom>[]>([{ fields: names }]);
  readonly fields = viewChild.required(EntityFieldsComponent);
  readonly form = signal(formFor(sampleRoom(4)));
}

function formFor(...objects: readonly SampleRoom[]): FormState<SampleRoom> {
  const form = new FormState<SampleRoom>({ fields: roomFields, objects, editAllowed: true });
  form.setMode('Modify');
  return form;
}

let rooms: RoomsComponent;
let stable: () => Promise<unknown>;

beforeEach(async () => {
  TranslateHelper.globalLanguage = 'en';
  const keyboard = { offer: (to: HTMLElement) => to.focus() };
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: WindowKeyboard, useValue: keyboard },
      { provide: ContentLink, useValue: LinkComponent },
    ],
  });
  const fixture = TestBed.createComponent(RoomsComponent);
  document.body.append(fixture.nativeElement);
  rooms = fixture.componentInstance;
  stable = () => fixture.whenStable();
  await stable();
});
afterEach(() => TestBed.resetTestingModule());

const field = (name: string | RegExp) => screen.getByLabelText<HTMLInputElement>(name);
const write = async (name: string | RegExp, value: string) => {
  fireEvent.input(field(name), { target: { value } });
  await stable();
};

it('keeps what is typed until it is a value, and says what is missing', async () => {
  const form = rooms.form();
  await write('Seats', 'many');
  screen.getByText('This is not a number.');
  await write('Seats', '500');
  screen.getByText('At most 400.');
  expect([field('Seats').value, form.value('seats'), form.check()]).toEqual(['500', 32, false]);
  await write('Seats', '40');
  await write('Since', '31/02/2026');
  screen.getByText('This is not a date.');
  await write('Since', '24/12/2026');
  await write(/^Name/, '');
  screen.getByText('Please fill in this field.');
  await write(/^Name/, 'Attic');
  expect([form.check(), form.changes().updateFields]).toEqual([true, ['seats', 'since', 'name']]);
  expect(form.value('since')).toEqual(new Date(2026, 11, 24));
});

it('sends no blank text where the server takes none', async () => {
  rooms.form.set(formFor({ ...sampleRoom(4), notes: 'Smells of paint' }));
  rooms.groups.set([{ fields: ['notes'] }]);
  await stable();
  await write('Notes', '');
  const { updateData, updateFields } = rooms.form().changes();
  expect([updateData.notes, updateFields]).toEqual([undefined, ['notes']]);
});

it('keeps on its tab what is no value yet, until it is taken back', async () => {
  rooms.groups.set([
    { tabKey: 'forms.sample.since', fields: ['seats'] },
    { tabKey: 'forms.sample.kind', fields: ['name'] },
  ]);
  await stable();
  const turnTo = async (tab: string) => {
    fireEvent.click(screen.getByRole('tab', { name: new RegExp(tab) }));
    await stable();
  };
  await write('Seats', 'many');
  await turnTo('Kind');
  await turnTo('Since');
  expect(field('Seats').value).toBe('many');
  fireEvent.click(screen.getByRole('button', { name: /^Undo the change/ }));
  await stable();
  expect([field('Seats').value, rooms.form().check()]).toEqual(['32', true]);
  await write('Seats', 'few');
  rooms.form().resetAll();
  await stable();
  expect(field('Seats').value).toBe('32');
});

it('ends nothing that is under way on a tab when somebody turns to another one', async () => {
  rooms.groups.set([
    { tabKey: 'forms.sample.since', fields: ['seats'] },
    { tabKey: 'forms.sample.kind', fields: ['name'] },
  ]);
  await stable();
  const isThere = () => screen.queryByLabelText('Seats') !== null;
  const end = TestBed.inject(PendingInput).waitFor(() => {});
  fireEvent.click(screen.getByRole('tab', { name: 'Kind' }));
  await stable();
  expect(isThere()).toBe(true);
  end();
  await stable();
  expect(isThere()).toBe(false);
});

it('says what is wrong with the whole form until that is closed, and again when it comes back', async () => {
  const refuse = async () => {
    rooms.form().errors.set({ global: [{ message: 'The house is closed' }], byField: new Map() });
    await stable();
  };
  const shown = () => screen.queryByText('The house is closed') !== null;
  await refuse();
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  await write(/^Name/, 'Attic');
  expect(shown()).toBe(false);
  rooms.form().check();
  await stable();
  await refuse();
  expect(shown()).toBe(true);
});

it('takes back a change', async () => {
  await write('Seats', 'many');
  await write('Seats', '40');
  fireEvent.click(screen.getByRole('button', { name: /^Undo the change/ }));
  await stable();
  expect([field('Seats').value, rooms.form().modified()]).toEqual(['32', false]);

  // A browser takes back only what was written.
  fireEvent.click(field(/^Can be booked/));
  fireEvent.change(field('Kind'), { target: { value: '2' } });
  await write('Seats', '40');
  const untouched = [/^Can be booked/, 'Kind', 'Seats'].map((name) =>
    fireEvent.keyDown(field(name), { key: 'z', ctrlKey: true }),
  );
  expect([untouched, rooms.form().changes().updateFields]).toEqual([[false, false, true], ['seats']]);
});

it('chooses one of several values for all', async () => {
  const form = formFor(sampleRoom(4), sampleRoom(7));
  rooms.form.set(form);
  await stable();
  expect([field('Seats').value, field('Seats').placeholder]).toEqual(['', '2 different values']);
  const label = field('Seats').closest('number-edit') as HTMLElement;
  fireEvent.click(within(label).getByRole('button', { name: 'Choose for all' }));
  await stable();
  fireEvent.click(screen.getByRole('menuitem', { name: '53' }));
  await stable();
  expect([field('Seats').value, form.changes().updateFields]).toEqual(['53', ['seats']]);
});

it('empties a field of several entities only on demand', async () => {
  const form = formFor(sampleRoom(4), sampleRoom(7));
  rooms.form.set(form);
  await stable();
  await write('Since', '24/12/2026');
  await write('Since', '');
  expect([field('Since').placeholder, form.changes().updateFields]).toEqual(['2 different values', []]);
  const label = field('Since').closest('date-time-edit') as HTMLElement;
  fireEvent.click(within(label).getByRole('button', { name: 'Choose for all' }));
  await stable();
  fireEvent.click(screen.getByRole('menuitem', { name: 'Clear for all' }));
  await stable();
  expect([field('Since').placeholder, form.changes().updateFields]).toEqual(['Clear for all', ['since']]);
});

describe('leads to what has to be put right on a tab that nobody has opened', () => {
  it.each<[string, string | Type<unknown>, RegExp]>([
    ['a field', 'name', /^Name/],
    ['a field that only a component knows, and calls required', RemarksComponent, /^Notes/],
    ['a switch', 'bookable', /^Can be booked/],
  ])('%s', async (_, wrong, label) => {
    const fields = [wrong] as FormGroup<SampleRoom>['fields'];
    const validators = { bookable: () => 'form.delete.question' };
    const form = new FormState<SampleRoom>(
      { fields: roomFields, objects: [{ ...sampleRoom(4), name: '' }], editAllowed: true },
      wrong === 'bookable' ? validators : {},
    );
    form.setMode('Modify');
    rooms.form.set(form);
    rooms.groups.set([
      { tabKey: 'forms.sample.seats', fields: ['seats'] },
      { tabKey: 'forms.sample.kind', fields },
    ]);
    await stable();
    expect(form.check()).toBe(false);
    rooms.fields().showErrors();
    await stable();
    expect(document.activeElement).toBe(field(label));
    expect(screen.getByRole('tab', { selected: true }).textContent).toContain('Kind');
  });

  it('a row of a list', async () => {
    const row = describeFields(ParentDialplan, {}, { parentId: FieldTypes.LookupNotNull(Dialplan) });
    const plan = { parentDialplans: FieldTypes.List(FieldTypes.InlineNotNull(row)) };
    const form = new FormState<Dialplan>({
      fields: describeFields(Dialplan, {}, { ...plan, name: FieldTypes.StringNull() }),
      objects: [Dialplan.of({ parentDialplans: [new ParentDialplan()] })],
      editAllowed: true,
    });
    form.setMode('Modify');
    rooms.form.set(form as never);
    rooms.groups.set([
      { tabKey: 'forms.sample.seats', fields: ['name'] },
      { tabKey: 'forms.sample.kind', fields: ['parentDialplans'] },
    ]);
    await stable();
    expect(form.check()).toBe(false);
    rooms.fields().showErrors();
    await stable();
    expect(document.activeElement).toBe(screen.getByRole('combobox'));
  });
});

it('says above the form what is wrong with a field that is not in it', async () => {
  const form = new FormState<SampleRoom>(
    { fields: roomFields, objects: [sampleRoom(4)], editAllowed: true },
    { notes: () => 'validationError.required' },
  );
  form.setMode('Modify');
  rooms.form.set(form);
  form.check();
  await stable();
  screen.getByText('Notes: Please fill in this field.');
});

it('shows a form that is only looked at as texts', async () => {
  rooms.form().setMode('View');
  await stable();
  expect(screen.queryAllByRole('textbox')).toEqual([]);
  screen.getByText('Workshop');
  expect(screen.getAllByText('No')).toHaveLength(1);
});

it('says with the press that opens their list which time zones are meant', async () => {
  rooms.groups.set([{ fields: ['timezone'] }]);
  await stable();
  const zones = screen.getByRole('combobox');
  fireEvent.focusIn(zones);
  expect(zones.textContent).toContain('Europe/Paris · Central European Time');
});

it.each([
  [true, 'Call 4711'],
  [false, '4711'],
])('a number is called with a finger, and marked with a mouse: %s', async (isTouch, shown) => {
  vi.spyOn(PlatformInfo, 'isTouch').mockReturnValue(isTouch);
  const phone = TestBed.createComponent(TextEditComponent);
  phone.componentRef.setInput('fieldType', FieldTypes.StringNull(100, { contentType: 'Tel' }));
  phone.componentRef.setInput('value', '4711');
  phone.componentRef.setInput('modify', false);
  await phone.whenStable();
  expect(phone.nativeElement.textContent.trim()).toBe(shown);
  vi.restoreAllMocks();
});

it.each([
  ['a price keeps its cents', FieldTypes.FloatNotNull(), '19.9', 20.75],
  ['a count has none', FieldTypes.IntNotNull(), '20', 20],
])('%s', async (_, type, shown, typed) => {
  const price = TestBed.createComponent(NumberEditComponent);
  price.componentRef.setInput('fieldType', type);
  price.componentRef.setInput('value', 19.9);
  await price.whenStable();
  const input = price.nativeElement.querySelector('input') as HTMLInputElement;
  expect(input.value).toBe(shown);
  fireEvent.input(input, { target: { value: '20.75' } });
  expect(price.componentInstance.value()).toBe(typed);
});
