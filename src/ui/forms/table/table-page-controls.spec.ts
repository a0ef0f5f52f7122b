import { inputBinding, outputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, expect, it } from 'vitest';
import { englishTexts } from '#ui/widgets/testing';
import { TablePageControlsComponent } from './table-page-controls.component';

afterEach(() => TestBed.resetTestingModule());

it.each([
  ['3', [3], '3'],
  ['7', [3], '3'],
  ['2', [], '2'],
  ['0', [], '0'],
  ['', [1], '1'],
])('follows the page %j that is typed on the second of three', async (typed, followed, shown) => {
  TestBed.configureTestingModule({ providers: [englishTexts] });
  const pages: number[] = [];
  const inputs = { count: 30, totalResults: 90, currentPage: 2, pageCount: 3 };
  const fixture = TestBed.createComponent(TablePageControlsComponent, {
    bindings: [
      ...Object.entries(inputs).map(([name, value]) => inputBinding(name, () => value)),
      outputBinding<number>('onCurrentPageChanged', (page) => pages.push(page)),
    ],
  });
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();

  const field = screen.getByLabelText<HTMLInputElement>('Page');
  fireEvent.input(field, { target: { value: typed } });
  expect([pages, field.value]).toEqual([followed, shown]);
  fireEvent.blur(field);
  expect(field.value).toBe('2');
});
