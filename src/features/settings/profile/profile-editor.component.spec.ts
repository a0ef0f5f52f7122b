import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { VoipProfile, VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { UiModeService } from '#ui/frame/contract/ui-mode';
import { DialogService } from '#ui/widgets/dialog';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { UnsavedSettings } from '../shared/unsaved-settings';
import { ProfileEditorComponent } from './profile-editor.component';

const settings = (message: string, name = 'Office', id = 1, statusModified = false) =>
  VoipSettingsInfoResponse.of({
    statusModified,
    editProfilesAllowed: true,
    message,
    selectedProfileId: id,
    profiles: [VoipProfile.of({ id, name })],
  });

/** Somebody has typed another name. */
async function rename(info: BehaviorSubject<VoipSettingsInfoResponse>, saveProfile = vi.fn()) {
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: VoipSettingsInfoService, useValue: { observeVoipSettingsInfo: () => info } },
      { provide: VoipSettingsUpdateService, useValue: { saveProfile } },
      { provide: UiModeService, useValue: { simpleUi: new DataEventDispatcher(false) } },
      { provide: NotificationService, useValue: {} },
      { provide: DialogService, useValue: {} },
      { provide: TranslateService, useValue: texts },
    ],
  });
  const fixture = TestBed.createComponent(ProfileEditorComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'settings.profile.name' });
  field.value = 'Holiday';
  field.dispatchEvent(new Event('input'));
  await fixture.whenStable();
  return { field, fixture };
}

it.each([
  ['renames a profile that is otherwise as it was', false, false, 'SaveExisting'],
  ['keeps a profile whose settings have changed, and makes a new one of them', true, false, 'SaveNew'],
  ['keeps a profile when it saves other settings along with the name', false, true, 'SaveNew'],
])('the page %s', async (_name, statusModified, isTypedElsewhere, saveType) => {
  const saveProfile = vi.fn();
  const { fixture } = await rename(
    new BehaviorSubject(settings('', 'Office', 1, statusModified)),
    saveProfile,
  );
  const unsaved = TestBed.inject(UnsavedSettings);
  const isUnsaved = signal(isTypedElsewhere);
  const save = () => isUnsaved.set(false);
  unsaved.add({
    name: '',
    isInProfile: true,
    isUnsaved,
    isSaving: signal(false),
    save,
    undo: save,
    show: save,
  });
  await unsaved.of(0)[0]?.save();
  expect(saveProfile.mock.lastCall?.[2]).toMatchObject({ saveType, name: 'Holiday' });
  fixture.destroy();
});

it('keeps what is typed while other telephony settings change', async () => {
  const info = new BehaviorSubject(settings(''));
  const { field, fixture } = await rename(info);
  // Nothing called "save" replaces the profile that one has.
  const buttons = screen.getAllByRole('button').map((button) => button.textContent?.trim());
  expect(buttons.slice(-3)).toEqual([
    'generic.cancel',
    'settings.profile.saveNew',
    'settings.profile.rename',
  ]);
  info.next(settings('In a meeting', 'At the office'));
  await fixture.whenStable();
  expect(field.value).toBe('Holiday');
  info.next(settings('', 'At home', 2));
  await fixture.whenStable();
  expect(field.value).toBe('At home');
  fixture.destroy();
});
