import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { EMPTY } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { DaoUpdateResponse } from '#api/contract/entities';
import { QuickDialStore } from '#features/call-screens/shared/quick-dial';
import type { QuickDial, QuickDialChange } from '#features/calls/contract/quick-dial';
import { PresenceService } from '#features/people/contract/presence';
import { VcardService } from '#features/people/contract/vcards';
import { DataEventDispatcher } from '#foundation/contract/events';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { HotkeyService } from '#ui/frame/contract/hotkeys';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { englishTexts } from '#ui/widgets/testing';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { QuickDialEditComponent } from './quick-dial-edit.component';

it('keeps what is typed while the key is being stored, and stores it with the next "Save"', async () => {
  const keys = signal<readonly QuickDial[]>([]);
  let answer = () => {};
  const update = async (change: QuickDialChange) => {
    await new Promise<void>((resolve) => (answer = resolve));
    keys.update((now) => change(now));
    return DaoUpdateResponse.of({ success: true });
  };
  const app = {
    appId: 'editor',
    appSettings: signal({}),
    closeProhibited: signal(false),
    setTitle: vi.fn(),
    setLayoutingPreferences: vi.fn(),
    recalcPopupSize: vi.fn(),
    close: vi.fn(),
  };
  const isRegistered = () => keys().length > 0;
  const presences = { onPresenceContactList: new DataEventDispatcher(), observePresenceList: () => EMPTY };
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: AppRef, useValue: app },
      { provide: QuickDialStore, useValue: { keys, update } },
      { provide: HotkeyService, useValue: { isRegistered } },
      { provide: RightsService, useValue: { hasRight: () => false } },
      { provide: TypeRegistryService, useValue: { getEntity: () => undefined } },
      { provide: EntityDisplayService, useValue: {} },
      { provide: PresenceService, useValue: presences },
      { provide: VoipSettingsInfoService, useValue: { voipSettingsInfo: new DataEventDispatcher() } },
      { provide: VcardService, useValue: {} },
      { provide: WindowKeyboard, useValue: {} },
      { provide: ApiClientService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(QuickDialEditComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const type = async (name: string, text: string) => {
    const field = screen.getByLabelText<HTMLInputElement>(name);
    field.value = text;
    field.dispatchEvent(new Event('input'));
    await fixture.whenStable();
  };
  const save = async () => {
    screen.getByRole('button', { name: 'Save' }).click();
    await fixture.whenStable();
  };
  await type('Name', 'Sales');
  await type('Phone number', 'Sofia');
  await save();
  expect(screen.getByRole('alert').textContent).toContain('is not a phone number');
  await type('Phone number', '141');
  await save();
  await type('Name', 'Sales desk');
  answer();
  await vi.waitFor(() =>
    expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Save' }).disabled).toBe(false),
  );
  expect([keys()[0]?.displayName, app.close.mock.calls.length]).toEqual(['Sales', 0]);
  await save();
  answer();
  await vi.waitFor(() => expect(app.close).toHaveBeenCalled());
  expect(keys()).toEqual([{ displayName: 'Sales desk', keycode: 'Alt+Shift+1', targetNumber: '141' }]);
  fixture.destroy();
});
