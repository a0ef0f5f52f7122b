import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { keepAsOpened } from './kept-menu';

const entries = signal(['Details']);

@Component({ template: '@for (entry of entries(); track entry) { <button>{{ entry }}</button> }' })
class MenuComponent {
  protected readonly entries = entries;

  constructor() {
    keepAsOpened(() => this.entries().length > 1);
  }
}

it('a menu keeps the entries that it has once all are known, and has new ones the next time', async () => {
  const open = async () => {
    const menu = TestBed.createComponent(MenuComponent);
    await menu.whenStable();
    return menu;
  };
  const menu = await open();
  entries.set(['Details', 'Remove']);
  await menu.whenStable();
  entries.set(['Forward a call here', 'Details', 'Remove']);
  await menu.whenStable();
  const textOf = ({ nativeElement }: typeof menu) => nativeElement.textContent;
  expect(textOf(menu)).toBe('DetailsRemove');
  expect(textOf(await open())).toContain('Forward');
});
