import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { OpenAppInWindowService } from '../contract/other-windows';
import { appTypeOf, openTestWindow } from '../layout/testing';
import { OpenAppInWindowServiceImpl } from './open-app-in-window';

@Component({ template: '' })
class SomeApp {}

afterEach(() => TestBed.resetTestingModule());

it('a small window shows what is meant for it, and sends everything else to a main window', async () => {
  const mainWindow = { openApp: vi.fn() };
  const service = new OpenAppInWindowServiceImpl(mainWindow);
  const { layout, registry } = await openTestWindow([{ provide: OpenAppInWindowService, useValue: service }]);
  const [own, foreign] = [appTypeOf(SomeApp, 'Card'), appTypeOf(SomeApp, 'Contacts')];
  registry.addAppType(own);
  service.addAllowedApp(own, 'Popup');

  expect(await layout.openApp('Popup', 'card', own)).toBeDefined();
  expect(await layout.openApp('Center', 'large-card', own)).toBeUndefined();
  expect(await layout.openApp('Popup', 'contacts', foreign, { search: 'Ruth' })).toBeUndefined();
  expect(mainWindow.openApp.mock.calls).toEqual([
    ['large-card', 'Card', undefined, 'Center'],
    ['contacts', 'Contacts', { search: 'Ruth' }, 'Popup'],
  ]);
});
