import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, getAllByRole, getByRole } from '@testing-library/dom';
import { expect, it } from 'vitest';
import { KeyListDirective, KeyListItemDirective } from './key-list';
import { GenericSearchComponent } from './search';
import { englishTexts } from './testing';

@Component({
  imports: [KeyListDirective, KeyListItemDirective],
  template: `<div ui-key-list>
    @for (name of names(); track name) { <button type="button" ui-key-item>{{ name }}</button> }
  </div>`,
})
class ListComponent {
  readonly names = signal(['Anna', 'David', 'Jonas']);
}

it('is one tab stop, moves with the arrows in the order on the page, and survives what goes', async () => {
  const fixture = TestBed.createComponent(ListComponent);
  const page: HTMLElement = fixture.nativeElement;
  document.body.append(page);
  const stops = async () => {
    await fixture.whenStable();
    return getAllByRole<HTMLButtonElement>(page, 'button')
      .filter(({ tabIndex }) => tabIndex === 0)
      .map(({ textContent }) => textContent);
  };
  const press = async (key: string) => {
    fireEvent.keyDown(document.activeElement!, { key });
    await fixture.whenStable();
    return document.activeElement?.textContent;
  };
  expect(await stops()).toEqual(['Anna']);

  fixture.componentInstance.names.set(['Clara', 'Jonas', 'Anna', 'David']);
  await fixture.whenStable();
  getByRole(page, 'button', { name: 'Jonas' }).focus();
  expect(await press('ArrowDown')).toBe('Anna');
  expect(await press('End')).toBe('David');
  expect(await press('ArrowDown')).toBe('Clara');
  expect(await stops()).toEqual(['Clara']);

  fixture.componentInstance.names.set(['Jonas', 'David']);
  expect(await stops()).toHaveLength(1);
});

it('is reached from its search field, also by who presses Enter before anything is found', async () => {
  @Component({
    imports: [KeyListDirective, KeyListItemDirective, GenericSearchComponent],
    template: `
      <generic-search searchText="da" [loading]="!names().length" [results]="list" />
      <div ui-key-list #list="ui-key-list">
        <button type="button" ui-key-item aria-expanded="true">Sales</button>
        @for (name of names(); track name) {
          <button type="button" ui-key-item (click)="chosen.push(name)">{{ name }}</button>
        }
      </div>`,
  })
  class FoundComponent {
    readonly names = signal<string[]>([]);
    readonly chosen: string[] = [];
  }
  TestBed.configureTestingModule({ providers: [englishTexts] });
  const fixture = TestBed.createComponent(FoundComponent);
  const page: HTMLElement = fixture.nativeElement;
  document.body.append(page);
  await fixture.whenStable();
  const field = getByRole(page, 'searchbox');
  fireEvent.keyDown(field, { key: 'Enter' });
  await fixture.whenStable();
  expect(fixture.componentInstance.chosen).toEqual([]);
  fixture.componentInstance.names.set(['David', 'Dana']);
  await fixture.whenStable();
  expect(fixture.componentInstance.chosen).toEqual(['David']);
  fireEvent.keyDown(field, { key: 'ArrowDown' });
  expect(document.activeElement?.textContent).toBe('David');
});
