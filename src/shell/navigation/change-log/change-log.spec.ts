import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { of } from 'rxjs';
import { afterEach, expect, it } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { ChangeLogEntry, type ChangeLogEntryRequest, type ChangeScope } from '#api/messages/client-updates';
import { type DaoQueryRequest, DaoQueryResponse } from '#api/messages/data-access';
import { changeLogApp } from '../apps';
import { openNavigationWindow } from '../testing';

afterEach(() => TestBed.resetTestingModule());

const change = (id: string, scope: ChangeScope, title: string) =>
  ChangeLogEntry.of({
    id,
    scope,
    date: new Date(2026, 4, 3),
    titles_i18n: new Map([
      ['de', title],
      ['en', title],
    ]),
  });

it('the changes of the product can be narrowed down and searched', async () => {
  const full = [
    change('1', 'General', 'Polls'),
    change('2', 'iOSApp', 'Widgets'),
    change('3', 'iOSApp', 'Calls'),
  ];
  const api = {
    permanentSubscription: (source: () => unknown) => source(),
    simpleObserveSingleResponse: (_: unknown, { content }: { content: DaoQueryRequest }) => {
      const { supportsClientVersion } = content.request as ChangeLogEntryRequest;
      return of(DaoQueryResponse.of({ full: supportsClientVersion ? full.slice(1) : full }));
    },
  };
  const { layout, settle } = await openNavigationWindow({
    providers: [{ provide: ApiClientService, useValue: api }],
  });
  const app = await layout.openApp('Center', 'changes', changeLogApp);
  await settle();
  const titles = () => screen.getAllByRole('heading').map(({ textContent }) => textContent);
  expect(titles()).toEqual(['Polls', 'Widgets', 'Calls']);

  const yours = screen.getByRole('button', { name: 'In your version' });
  fireEvent.click(yours);
  await settle();
  expect(titles()).toEqual(['Widgets', 'Calls']);
  fireEvent.click(yours);
  await settle();
  fireEvent.click(screen.getByRole('button', { name: 'App for iOS' }));
  await settle();
  expect(titles()).toEqual(['Widgets', 'Calls']);
  app?.searchTerm.set('call');
  await settle();
  expect(titles()).toEqual(['Calls']);
});
