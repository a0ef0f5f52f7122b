import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { presenceFilters } from '../contract/filter-settings';
import { type PresenceList, PresenceService } from '../contract/presence';
import { NoContactsComponent } from './no-contacts.component';

afterEach(() => TestBed.resetTestingModule());

const usual = presenceFilters.Sidebar.defaultValue;
const group = { name: 'Service' };

const withoutLines = { ...usual, routePresenceFilter: 'None' } as const;

it.each<[string, object, string, object, typeof usual?]>([
  [
    'colleagues are hidden',
    { groups: [group], presences: [{}] },
    'people.list.showAll',
    { ...usual, groupFilter: undefined, presenceOnlineFilter: 'All' },
  ],
  [
    'only lines are',
    { groups: [group], presences: [] },
    'people.list.showAll',
    { ...usual, groupFilter: undefined, routePresenceFilter: 'All', routeOnlineFilter: 'All' },
    withoutLines,
  ],
  ['only other lines are there', { groups: [group], presences: [] }, 'app.presence.buddy.add', usual],
  ['nobody is there at all', { groups: [], presences: [] }, 'app.presence.buddy.add', usual],
])('an empty list leads to somebody where %s', async (_, list, button, expected, filter = usual) => {
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('en') };
  const observePresenceList = () => of(list as PresenceList);
  TestBed.configureTestingModule({
    providers: [
      { provide: PresenceService, useValue: { observePresenceList } },
      { provide: TranslateService, useValue: texts },
    ],
  });
  const value = signal(filter);
  const update = vi.fn(async (change: (filter: typeof usual) => typeof usual) => value.update(change));
  const component = TestBed.createComponent(NoContactsComponent);
  component.componentRef.setInput('searching', false);
  component.componentRef.setInput('filter', { value, update });
  await component.whenStable();
  const [way] = component.nativeElement.querySelectorAll('button');
  expect(way.textContent.trim()).toBe(button);
  way.click();
  expect(value()).toEqual(expected);
});
