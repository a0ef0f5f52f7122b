import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ComboboxComponent } from './combobox';
import { PendingInput } from './pending-input';
import { englishTexts } from './testing';

@Component({
  imports: [ComboboxComponent],
  template: `<ui-combobox label="Person" [choices]="people()" [searchedFor]="searchedFor()" [(value)]="person" (valueChange)="chosen($event)" />`,
})
class FormComponent {
  readonly person = signal<number | undefined>(141);
  readonly people = signal([
    { value: 143, label: 'Anna Berg' },
    { value: 154, label: 'Clara Nguyen' },
    { value: 141, label: 'Jonas Keller' },
  ]);
  readonly searchedFor = signal<string | undefined>(undefined);
  chosen = (_id: number | undefined): unknown => undefined;
}

let form: FormComponent;
let stable: () => Promise<unknown>;
beforeEach(async () => {
  TestBed.configureTestingModule({ providers: [englishTexts] });
  const fixture = TestBed.createComponent(FormComponent);
  document.body.append(fixture.nativeElement);
  form = fixture.componentInstance;
  stable = () => fixture.whenStable();
  await stable();
});
afterEach(() => TestBed.resetTestingModule());

const field = () => screen.getByRole<HTMLInputElement>('combobox', { name: 'Person' });
const options = () => screen.queryAllByRole('option').map(({ textContent }) => textContent?.trim());
const type = async (value: string) => {
  fireEvent.input(field(), { target: { value } });
  await stable();
};
const press = async (key: string) => {
  fireEvent.keyDown(field(), { key });
  await stable();
};

it('finds by typing and chooses with the keyboard', async () => {
  expect(field().value).toBe('Jonas Keller');
  await type('n');
  expect(options()).toEqual(['Anna Berg', 'Clara Nguyen', 'Jonas Keller']);
  await press('ArrowDown');
  const active = document.getElementById(field().getAttribute('aria-activedescendant') ?? '');
  expect(active?.textContent).toContain('Clara Nguyen');
  await press('Enter');
  expect([form.person(), field().value, options()]).toEqual([154, 'Clara Nguyen', []]);
});

it('opens at what was chosen, so that a click and Enter change nothing', async () => {
  fireEvent.click(field());
  await stable();
  await press('Enter');
  expect([form.person(), options()]).toEqual([141, []]);
});

it('lets the next letters take the place of what is chosen', async () => {
  const selected = () => field().value.slice(field().selectionStart!, field().selectionEnd!);
  field().focus();
  expect(selected()).toBe('Jonas Keller');
  await type('clara');
  await press('Enter');
  expect(selected()).toBe('Clara Nguyen');
});

it('goes back to what was chosen when a search is given up', async () => {
  await type('nobody');
  expect(options()).toEqual([]);
  await press('Escape');
  expect([form.person(), field().value]).toEqual([141, 'Jonas Keller']);
});

it.each([
  ['takes what was found for it', [{ value: 154, label: 'Clara Nguyen' }], 154, true],
  ['takes nothing where nothing was found', [], 141, false],
])('Enter before the answer %s, and who saves waits for that', async (_, found, person, isSettled) => {
  form.searchedFor.set('');
  await stable();
  await type('clara');
  await press('Enter');
  fireEvent.blur(field());
  const saved = TestBed.inject(PendingInput).settled();
  form.searchedFor.set('cla');
  await stable();
  expect(form.person()).toBe(141);
  form.people.set(found);
  form.searchedFor.set('clara');
  await stable();
  expect([form.person(), await saved]).toEqual([person, isSettled]);
});

it.each([
  ['is chosen where only one fits', 'clara', 154, true],
  ['is chosen where only one begins like it', 'ke', 141, true],
  ['is no choice where several fit', 'e', 141, false],
  ['is no choice where nothing fits', 'nobody', 141, false],
])('a name that is left in the field %s', async (_, name, person, isSettled) => {
  await type(name);
  fireEvent.blur(field());
  await stable();
  expect([form.person(), field().getAttribute('aria-invalid')]).toEqual([person, isSettled ? null : 'true']);
  expect(await TestBed.inject(PendingInput).settled()).toBe(isSettled);
  // Whoever wants to go on sees why they can't.
  expect(document.activeElement === field()).toBe(!isSettled);
  expect(field().value).toBe(isSettled ? (person === 154 ? 'Clara Nguyen' : 'Jonas Keller') : name);
});

it('says that nothing was found once that is known', async () => {
  form.searchedFor.set('');
  form.people.set([]);
  await type('nobody');
  expect(screen.queryByRole('status')).toBe(null);
  form.searchedFor.set('nobody');
  await stable();
  screen.getByRole('status');
});

it('leaves the keyboard to whoever writes elsewhere when nothing is found', async () => {
  form.searchedFor.set('');
  await stable();
  await type('nobody');
  const saved = TestBed.inject(PendingInput).settled();
  const other = field().parentElement!.appendChild(document.createElement('textarea'));
  other.focus();
  form.people.set([]);
  form.searchedFor.set('nobody');
  await stable();
  expect([await saved, document.activeElement]).toEqual([false, other]);
});

it('takes the letters after Enter for the next name', async () => {
  form.searchedFor.set('');
  await stable();
  const chosen: unknown[] = [];
  form.chosen = (id) => chosen.push(id);
  await type('anna');
  await press('Enter');
  await type('clara');
  await press('Enter');
  for (const [searchedFor, value] of [
    ['anna', 143],
    ['clara', 154],
  ] as const) {
    form.people.set([{ value, label: searchedFor }]);
    form.searchedFor.set(searchedFor);
    await stable();
  }
  expect(chosen).toEqual([143, 154]);
});
