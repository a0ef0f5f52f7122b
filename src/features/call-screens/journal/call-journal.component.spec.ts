import { inputBinding, outputBinding, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { expect, it, onTestFinished, vi } from 'vitest';
import { CallControlService } from '#features/calls/contract/calls';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { createTestStore } from '#features/settings/shared/testing';
import { DataEventDispatcher } from '#foundation/contract/events';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { DialogService } from '#ui/widgets/dialog';
import { englishTexts } from '#ui/widgets/testing';
import { CallJournalComponent } from './call-journal.component';
import type { JournalTexts } from './journal-drafts';
import { CallJournalService } from './journal-service';
import { buildReferences } from './references';

/** The notes after each choice, in an editor that begins with those of a call. */
async function setUp(callJournal: { details?: string; projectCode?: string }) {
  const calls = signal([{ callJournal }]);
  const save = vi.fn(async () => {});
  const ask = vi.fn(async () => false);
  const done = vi.fn();
  const references = buildReferences([
    { referenceOption: 'Visit', template: 'Who was there?' },
    { referenceOption: 'Invoice' },
  ]);
  const journals = { save, references: async () => references };
  const busyReworking = new DataEventDispatcher({ busyReworking: false });
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: CallControlService, useValue: { ownGroupCalls: new DataEventDispatcher() } },
      { provide: CallJournalService, useValue: journals },
      { provide: DialogService, useValue: { ask } },
      { provide: NotificationService, useValue: {} },
      { provide: SettingsStoreService, useValue: createTestStore().store },
      { provide: VoipSettingsUpdateService, useValue: {} },
      { provide: VoipSettingsInfoService, useValue: { busyReworking } },
      { provide: RightsService, useValue: { hasRight: () => false } },
    ],
  });
  const editor = TestBed.createComponent(CallJournalComponent, {
    bindings: [
      inputBinding('activeCall', () => ({ callId: '1', calls: calls() })),
      outputBinding('done', done),
    ],
  });
  document.body.append(editor.nativeElement);
  onTestFinished(() => editor.destroy());
  await editor.whenStable();
  const notes = screen.getAllByRole<HTMLTextAreaElement>('textbox')[0]!;
  const choose = async (value: string) => {
    fireEvent.change(screen.getByRole('combobox'), { target: { value } });
    await editor.whenStable();
    return notes.value;
  };
  const apply = async () => {
    fireEvent.click(screen.getByRole('button', { name: 'Replace the text with the template' }));
    await editor.whenStable();
  };
  const type = async (value: string) => {
    fireEvent.input(notes, { target: { value } });
    await editor.whenStable();
  };
  /** From another device. */
  const store = async (details: string) => {
    calls.set([{ callJournal: { details } }]);
    await editor.whenStable();
  };
  /** The call goes on with somebody else. */
  const passOn = async () => {
    calls.set([]);
    await editor.whenStable();
  };
  return { apply, ask, choose, done, notes, passOn, save, store, type };
}

it('a template takes the place of another one, and goes with its choice', async () => {
  const { choose, notes } = await setUp({ projectCode: 'Visit', details: 'Who was there?' });
  expect(await choose('Invoice')).toBe('Who was there?');
  expect(await choose('')).toBe('');
  expect(await choose('Visit')).toBe('Who was there?');
  fireEvent.input(notes, { target: { value: 'Anna' } });
  expect(await choose('')).toBe('Anna');
});

it('notes that somebody has written stay, whatever is chosen', async () => {
  const { apply, choose, notes } = await setUp({ details: 'Wants an offer' });
  expect([await choose('Visit'), await choose('')]).toEqual(['Wants an offer', 'Wants an offer']);
  await choose('Visit');
  await apply();
  expect(notes.value).toBe('Who was there?');
});

it('a note follows what is stored until somebody types, and then replaces nothing unseen', async () => {
  const { notes, save, store, type } = await setUp({ details: '' });
  await store('Calls on Monday');
  expect(notes.value).toBe('Calls on Monday');
  await type('Calls on Tuesday');
  expect(screen.queryByRole('alert')).toBeNull();
  await store('Wants an offer');
  expect(notes.value).toBe('Calls on Tuesday');
  expect(screen.getByRole('alert').textContent).toContain('Wants an offer');
  fireEvent.keyDown(notes, { key: 'Enter' });
  expect(save).not.toHaveBeenCalled();
  fireEvent.click(screen.getByRole('button', { name: 'Keep both' }));
  await vi.waitFor(() => expect(screen.queryByRole('alert')).toBeNull());
  expect(notes.value).toBe('Wants an offer\nCalls on Tuesday');
});

it('what is written while a note is being saved stays, and is no news from somebody else', async () => {
  const { done, notes, save, store, type } = await setUp({ details: '' });
  const { promise: answer, resolve } = Promise.withResolvers<void>();
  save.mockReturnValueOnce(answer);
  await type('12 January');
  fireEvent.keyDown(notes, { key: 'Enter' });
  await type('12 January, not before 8');
  await store('12 January');
  expect(screen.queryByRole('alert')).toBeNull();
  resolve();
  await vi.waitFor(() =>
    expect(screen.getByRole('button', { name: 'Save' })).toHaveProperty('disabled', false),
  );
  expect([notes.value, done.mock.calls.length]).toEqual(['12 January, not before 8', 0]);
  fireEvent.keyDown(notes, { key: 'Enter' });
  await vi.waitFor(() => expect(done).toHaveBeenCalledOnce());
  const { details } = (save.mock.lastCall as unknown as [unknown, JournalTexts])[1];
  expect(details).toBe('12 January, not before 8');
});

it('a call that goes on without the user keeps its note', async () => {
  const { notes, passOn, save, type } = await setUp({ details: 'Offer' });
  await passOn();
  expect(notes.value).toBe('Offer');
  await type('Offer until Monday');
  expect(screen.queryByRole('alert')).toBeNull();
  fireEvent.keyDown(notes, { key: 'Enter' });
  expect(save).toHaveBeenCalledOnce();
});

it('a written note is given up only after a question', async () => {
  const { ask, done, notes, type } = await setUp({ details: '' });
  const cancel = () => fireEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  await type('Wants an offer');
  cancel();
  await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce());
  expect([notes.value, done.mock.calls.length]).toEqual(['Wants an offer', 0]);
  ask.mockResolvedValue(true);
  cancel();
  await vi.waitFor(() => expect(done).toHaveBeenCalledOnce());
});
