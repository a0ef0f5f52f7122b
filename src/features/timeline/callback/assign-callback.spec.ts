import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { expect, it, vi } from 'vitest';
import { LoginService } from '#api/contract/login';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { PendingInput } from '#ui/widgets/pending-input';
import { CallHistoryActions } from '../entry-views/call-entry-actions';
import { ConditionLookupComponent } from '../menu/condition-lookup.component';
import { AssignCallbackComponent } from './assign-callback.component';

it('gives the callback to whoever was typed, however late the name is found', async () => {
  const [anna, ruth] = [143, 131];
  const send = vi.fn();
  const app = {
    appSettings: signal({ callbackRequestId: 7 }),
    setTitle: vi.fn(),
    setLayoutingPreferences: vi.fn(),
    close: vi.fn(),
  };
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: AppRef, useValue: app },
      { provide: CallHistoryActions, useValue: { send } },
      { provide: LoginService, useValue: { user: { value: { userPersonId: anna } } } },
      { provide: TranslateService, useValue: texts },
    ],
  });
  TestBed.overrideComponent(AssignCallbackComponent, { remove: { imports: [ConditionLookupComponent] } });
  const fixture = TestBed.createComponent(AssignCallbackComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const found = TestBed.inject(PendingInput).waitFor(() => {});
  screen.getByRole('button', { name: 'timeline.call.callback-request.doAssign' }).click();
  fixture.debugElement.query(({ name }) => name === 'condition-lookup').triggerEventHandler('chosen', ruth);
  found();
  await vi.waitFor(() => expect(app.close).toHaveBeenCalled());
  expect(send.mock.calls).toMatchObject([[{ callbackRequestId: 7, assignToPersonId: ruth }]]);
  fixture.destroy();
});
