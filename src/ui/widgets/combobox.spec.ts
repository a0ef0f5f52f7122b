import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ComboboxComponent } from './combobox';

@Component({
  imports: [ComboboxComponent],
  template: `<ui-combobox label="Person" [choices]="people" [(value)]="person" />`,
})
class FormComponent {
  readonly person = signal<number | undefined>(141);
  readonly people = [
    { value: 143, label: 'Anna Berg' },
    { value: 154, label: 'Clara Nguyen' },
    { value: 141, label: 'Jonas Keller' },
  ];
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
