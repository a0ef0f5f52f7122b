import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ComboboxComponent } from './combobox';
import { PendingInput } from './pending-input';

@Component({
  imports: [ComboboxComponent],
  template: `<ui-combobox label="Person" [choices]="people()" [searchedFor]="searchedFor()" [(value)]="person" />`,
})
class FormComponent {
  readonly person = signal<number | undefined>(141);
  readonly people = signal([
    { value: 143, label: 'Anna Berg' },
    { value: 154, label: 'Clara Nguyen' },
    { value: 141, label: 'Jonas Keller' },
  ]);
  readonly searchedFor = signal<string | undefined>(undefined);
}

let form: FormComponent;
let stable: () => Promise<unknown>;
beforeEach(async () => {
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
