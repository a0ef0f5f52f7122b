import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen, within } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LoginService } from '#api/contract/login';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { PresenceService } from '#features/people/contract/presence';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { openTestWindow } from '#shell/layout/testing';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { RightsService } from '#ui/frame/contract/rights';
import { unifiedSettingsApp } from '../contract/apps';
import type { SectionId, SettingsSectionDescriptor, SettingsStorageLocation } from '../contract/sections';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { guardInput } from '../shared/guard-input';
import { type Chapter, SETTINGS_CHAPTERS } from './chapters';

beforeEach(() => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  vi.useRealTimers();
  TestBed.resetTestingModule();
});

const isTyping = signal(false);
const save = vi.fn(() => isTyping.set(false));
@Component({ template: 'Ring at once' })
class Ringing {
  constructor() {
    guardInput({ isUnsaved: isTyping, isSaving: signal(false), save, undo: () => isTyping.set(false) });
  }
}
const colours = signal('');
@Component({ template: '{{ colours() }}' })
class Colours {
  protected readonly colours = colours;
}

const section = (
  id: SectionId,
  type: typeof Ringing,
  storageLocation: SettingsStorageLocation,
  isAllowed?: SettingsSectionDescriptor['isAllowed'],
) => ({ id, load: async () => type, storageLocation, isAllowed }) satisfies SettingsSectionDescriptor;

const chapters: readonly Chapter[] = [
  {
    id: 'telephony',
    iconCssClass: '',
    subs: [
      section('parallelDevices', Ringing, 'Profile'),
      section('quickDial', Colours, 'Server'),
      section('teamBooking', Ringing, 'Server', ({ telephony }) => !!telephony?.teamInfos?.length),
    ],
  },
  { id: 'application', iconCssClass: '', subs: [section('applicationLang', Colours, 'Local')] },
  { id: 'presence', iconCssClass: '', subs: [] },
];

const parallel = 'Parallel ringing Part of the active profile Ring at once';
const quickDial = 'Quick dial Applies on all your devices Crème or green';
const language = 'Language Applies on this device Crème or green';

async function openSettings() {
  colours.set('Crème or green');
  const voipSettingsInfo = new DataEventDispatcher(VoipSettingsInfoResponse.of({ statusModified: true }));
  const onOwnGlobalPersonPresence = new DataEventDispatcher({ inCall: false });
  const { open, settle } = await openTestWindow([
    { provide: PresenceService, useValue: { onOwnGlobalPersonPresence } },
    { provide: SETTINGS_CHAPTERS, useValue: chapters },
    { provide: VoipSettingsInfoService, useValue: { voipSettingsInfo } },
    {
      provide: LoginService,
      useValue: { user: new DataEventDispatcher({}), onBeforeLogout: new EventDispatcher() },
    },
    { provide: RightsService, useValue: { onRights: new DataEventDispatcher(new Set()) } },
    { provide: AccessCheckerService, useValue: { onReady: new DataEventDispatcher(true) } },
  ]);
  const app = await open(unifiedSettingsApp);
  await settle();
  const shown = () =>
    screen.queryAllByRole('group').map((group) => group.textContent?.trim().replace(/\s+/g, ' '));
  const search = async (term: string) => {
    app.searchTerm.set(term);
    await settle();
    vi.advanceTimersByTime(500);
    await settle();
  };
  return { app, open, settle, shown, search, voipSettingsInfo, onOwnGlobalPersonPresence };
}

it('shows the sections that the user has, and in the profile only those that it keeps', async () => {
  const { app, settle, shown } = await openSettings();
  expect(shown()).toEqual([parallel, quickDial, language]);
  expect(screen.queryByText('Contact list')).toBeNull();
  expect(app.notificationInfo().edited).toBe(true);
  isTyping.set(true);
  app.instance.showProfileOnly(true);
  await settle();
  expect(shown()).toEqual([parallel, quickDial, language]);
  isTyping.set(false);
  app.instance.showProfileOnly(true);
  await settle();
  expect(shown()).toEqual([parallel]);
});

it('stays where the user is when somebody changes the telephony settings', async () => {
  const { app, settle, voipSettingsInfo } = await openSettings();
  app.instance.scrollTo('application');
  await settle();
  voipSettingsInfo.trigger(VoipSettingsInfoResponse.of({ dnd: true }));
  await settle();
  expect(screen.getByRole('button', { current: true }).textContent?.trim()).toBe('Application');
});

it('says what waits to be saved, and asks whoever goes elsewhere, unless a call has led them there', async () => {
  const { app, open, settle, onOwnGlobalPersonPresence } = await openSettings();
  const press = async (name: string) => {
    screen.getByRole('button', { name }).click();
    await settle();
  };
  const type = async () => {
    isTyping.set(true);
    await settle();
    expect(screen.getByText('Not saved yet: Parallel ringing')).toBeTruthy();
    expect(app.closeByUser()).toBe(false);
  };
  await type();
  await press('Discard');
  expect(save).not.toHaveBeenCalled();

  await type();
  onOwnGlobalPersonPresence.trigger({ inCall: true });
  await open(Colours);
  vi.advanceTimersByTime(1);
  expect(screen.queryByRole('alertdialog')).toBeNull();
  onOwnGlobalPersonPresence.trigger({ inCall: false });
  await settle();
  vi.advanceTimersByTime(1);
  await press('Later');
  // Neither the end of the next call nor anything else asks again before the user has been here.
  for (const inCall of [true, false]) {
    onOwnGlobalPersonPresence.trigger({ inCall });
    await settle();
  }
  vi.advanceTimersByTime(1);
  expect(screen.queryByRole('alertdialog')).toBeNull();
  app.focus();
  await settle();
  await open(Colours);
  vi.advanceTimersByTime(1);
  within(screen.getByRole('alertdialog')).getByRole('button', { name: 'Save' }).click();
  await settle();
  await vi.waitFor(() => expect(app.closeByUser()).toBe(true));
  expect(save).toHaveBeenCalledOnce();
});

it('finds what the page shows only later', async () => {
  const { search, settle, shown } = await openSettings();
  await search('violet');
  expect(shown()).toEqual([]);
  colours.set('Violet');
  await settle();
  await settle();
  expect(shown()).toHaveLength(2);
});

it.each([
  ['GREEN', [quickDial, language]],
  ['creme', [quickDial, language]],
  ['parallel', [parallel]],
  ['green dial', [quickDial]],
  // Stands nowhere as typed, but is named like a part of it.
  ['my smartphones', [parallel]],
  // Named like the chapter, so all of it is meant.
  ['telephony', [parallel, quickDial]],
  // Where a setting is kept is no setting.
  ['device', []],
  ['nothing like it', []],
])('finds "%s" in headings and settings', async (term, expected) => {
  const { search, shown } = await openSettings();
  await search(term);
  expect(shown()).toEqual(expected);
  expect(/: 0/.test(screen.getByRole('status').textContent ?? '')).toBe(!expected.length);
  await search('');
  expect(shown()).toHaveLength(3);
});
