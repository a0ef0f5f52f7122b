import { Component, input, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { englishTexts } from '#ui/widgets/testing';
import type { TableColumn } from './columns';
import { type RowChoice, TableComponent } from './table.component';
import { visibleRows } from './visible-rows';

interface Row {
  readonly id: number;
  readonly name: string;
}

const columns: readonly TableColumn<Row>[] = [
  { id: 'id', label: 'Number', value: ({ id }) => id, text: ({ id }) => `${id}`, orderField: 'id' },
  { id: 'name', label: 'Name', value: ({ name }) => name, text: ({ name }) => name },
];

@Component({ template: '<button type="button">Call {{ value() }}</button>' })
class CallComponent {
  readonly row = input.required<Row>();
  readonly value = input<unknown>();
}

@Component({
  imports: [TableComponent],
  template: `
    <c-table
      [columns]="columns()"
      [cardsLayoutThreshold]="cardsBelow()"
      [rows]="rows()"
      [getRowId]="idOf"
      [selectedIds]="[2]"
      [multiselect]="multiselect()"
      orderField="id"
      (selectAll)="selected.push($event)"
      (choose)="chosen.push($event)"
      (orderBy)="ordered.push($event)"
    />
  `,
})
class ListComponent {
  readonly columns = signal(columns);
  readonly cardsBelow = signal(0);
  readonly multiselect = signal(false);
  readonly rows = signal<readonly Row[]>([]);
  readonly idOf = ({ id }: Row) => id;
  readonly chosen: RowChoice<Row>[] = [];
  readonly ordered: string[] = [];
  readonly selected: boolean[] = [];
}

let list: ListComponent;
let stable: () => Promise<unknown>;
const show = async (count: number) => {
  list.rows.set(Array.from({ length: count }, (_, i) => ({ id: i + 1, name: `Room ${i + 1}` })));
  await stable();
};

beforeEach(() => {
  const keyboard = { isFree: () => document.activeElement === document.body };
  TestBed.configureTestingModule({
    providers: [englishTexts, { provide: WindowKeyboard, useValue: keyboard }],
  });
  const fixture = TestBed.createComponent(ListComponent);
  document.body.append(fixture.nativeElement);
  list = fixture.componentInstance;
  stable = () => fixture.whenStable();
});
afterEach(() => TestBed.resetTestingModule());

it('chooses rows by mouse and keyboard, and is sorted by its titles', async () => {
  await show(3);
  const row = (name: string) => screen.getByRole('row', { name: new RegExp(name) });
  expect(screen.getByRole('row', { selected: true })).toBe(row('Room 2'));
  fireEvent.click(row('Room 3'));
  fireEvent.click(row('Room 1'), { ctrlKey: true });
  fireEvent.focus(row('Room 2'));
  await stable();
  fireEvent.keyDown(row('Room 2'), { key: 'ArrowDown' });
  await stable();
  fireEvent.keyDown(row('Room 3'), { key: 'Enter' });
  expect(list.chosen.map(({ adds, row: { id } }) => [id, adds])).toEqual([
    [3, false],
    [1, true],
    [3, false],
  ]);

  expect(screen.getByRole('columnheader', { name: /Number/ }).getAttribute('aria-sort')).toBe('ascending');
  fireEvent.click(screen.getByRole('button', { name: 'Number' }));
  expect(list.ordered).toEqual(['id']);
  expect(screen.queryByRole('button', { name: 'Name' })).toBeNull();
});

it('keeps the keyboard when the row that has it goes', async () => {
  await show(3);
  screen.getByRole('row', { name: /Room 3/ }).focus();
  await show(2);
  await expect.poll(() => document.activeElement?.textContent).toContain('Room 2');
});

it('is one stop for the Tab key: only the row with the keyboard offers what stands in it', async () => {
  list.columns.set([{ ...columns[0]!, cell: CallComponent }]);
  await show(3);
  const stops = () => screen.getAllByRole('button', { name: /Call/ }).map(({ tabIndex }) => tabIndex);
  expect(stops()).toEqual([0, -1, -1]);
  screen.getByRole('row', { name: 'Call 3' }).focus();
  await stable();
  expect(stops()).toEqual([-1, -1, 0]);
});

it('says in a narrow list of what a value is, unless that tells itself', async () => {
  const more = ['Set-up', 'Company'].map((label) => ({
    id: label,
    label,
    value: () => label,
    text: () => `${label} A`,
    needsLabel: label === 'Set-up',
  }));
  list.columns.set([columns[1]!, ...more]);
  list.cardsBelow.set(2000);
  await show(1);
  screen.getByText('Set-up: Set-up A · Company A');
});

it.each([0, 2000])('selects all rows at once, also where it is narrow: below %d', async (cardsBelow) => {
  list.cardsBelow.set(cardsBelow);
  list.multiselect.set(true);
  await show(3);
  fireEvent.click(screen.getByRole('checkbox', { name: 'Select all' }));
  expect(list.selected).toEqual([true]);
});

it('takes columns where they are dragged', async () => {
  await show(1);
  const titles = () => screen.getAllByRole('columnheader').map(({ textContent }) => textContent?.trim());
  const [first, second] = screen.getAllByRole('columnheader');
  fireEvent.dragStart(second!);
  fireEvent.drop(first!);
  await stable();
  expect(titles()).toEqual(['Name', 'Number']);
  expect(screen.getAllByRole('cell').map(({ textContent }) => textContent?.trim())).toEqual(['Room 1', '1']);
});

it('draws of very many rows only those in view', async () => {
  await show(10_000);
  expect(screen.getAllByRole('row').length).toBeLessThan(80);
  expect(screen.getByRole('grid').getAttribute('aria-rowcount')).toBe('10001');
});

it.each([
  [100, 0, { start: 0, end: 100, before: 0, after: 0 }],
  [10_000, 0, { start: 0, end: 41, before: 0, after: 398_360 }],
  [10_000, 200_000, { start: 4990, end: 5031, before: 199_600, after: 198_760 }],
  [10_000, 400_000, { start: 9990, end: 10_000, before: 399_600, after: 0 }],
])('of %i rows, scrolled to %i, draws %o', (count, scrollTop, expected) => {
  expect(visibleRows(count, 40, scrollTop, 800)).toEqual(expected);
});
