import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { expect, it } from 'vitest';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { DataEventDispatcher } from '#foundation/contract/events';
import { RightsService } from '#ui/frame/contract/rights';
import { englishTexts } from '#ui/widgets/testing';
import { CallJournalService } from '../journal/journal-service';
import { buildReferences } from '../journal/references';
import { CallControlMenu } from './call-control-menu';
import { CallJournalComponent } from './call-journal.component';

it('a template takes the place of notes that nobody has changed, and a choice without one of none', async () => {
  const references = buildReferences([
    { referenceOption: 'Visit', template: 'Who was there?' },
    { referenceOption: 'Invoice' },
  ]);
  const journals = { draftOf: () => undefined, keepDraft: () => {}, references: async () => references };
  const busyReworking = new DataEventDispatcher({ busyReworking: false });
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: CallJournalService, useValue: journals },
      { provide: CallControlMenu, useValue: {} },
      { provide: VoipSettingsUpdateService, useValue: {} },
      { provide: VoipSettingsInfoService, useValue: { busyReworking } },
      { provide: RightsService, useValue: { hasRight: () => false } },
    ],
  });
  const call = { callId: '1', calls: [{ callJournal: { details: 'Wants an offer' } }] };
  const editor = TestBed.createComponent(CallJournalComponent, {
    bindings: [inputBinding('activeCall', () => call)],
  });
  document.body.append(editor.nativeElement);
  await editor.whenStable();
  const notes = screen.getAllByRole<HTMLTextAreaElement>('textbox')[0]!;
  const choose = async (value: string) => {
    fireEvent.change(screen.getByRole('combobox'), { target: { value } });
    await editor.whenStable();
    return notes.value;
  };
  expect(await choose('Invoice')).toBe('Wants an offer');
  expect(await choose('Visit')).toBe('Who was there?');
  expect(await choose('Invoice')).toBe('Who was there?');
  expect(await choose('')).toBe('');
  fireEvent.input(notes, { target: { value: 'Anna' } });
  expect(await choose('Visit')).toBe('Anna');
  editor.destroy();
});
