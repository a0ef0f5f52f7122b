import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { afterEach, expect, it } from 'vitest';
import { AppRef } from '../contract/layout';
import { openTestWindow } from './testing';

@Component({
  selector: 'note-app',
  template: '<textarea aria-label="Note">{{ app.appSettings().text }}</textarea>',
})
class NoteApp {
  readonly app: AppRef<{ text: string }> = inject(AppRef);

  constructor() {
    this.app.setTitle('note');
  }
}

afterEach(() => TestBed.resetTestingModule());

it('opens an app in an area', async () => {
  const { layout, open } = await openTestWindow();
  const app = await open(NoteApp, { text: 'Call back' });
  expect(screen.getByLabelText('Note').textContent).toBe('Call back');
  expect(layout.centerAppRef()).toBe(app);
  expect(app.layoutInfo()).toMatchObject({ visible: true, area: 'Center' });
  app.close();
  expect(screen.queryByLabelText('Note')).toBeNull();
});
