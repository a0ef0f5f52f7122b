import { Component, computed, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { expect, it, vi } from 'vitest';
import { noStatusMessages, type PresenceStatusMessages } from '#features/people/contract/status-messages';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { englishTexts } from '#ui/widgets/testing';
import { bindRequest } from './binding';
import { SettingChoiceComponent, SettingSwitchComponent } from './setting-controls.component';
import { SettingTextComponent } from './setting-text.component';
import { StatusSettingComponent } from './status-setting.component';

const ports = ['COM1', 'COM2', 'COM3', 'COM4'].map((label) => ({ value: label, label }));

@Component({
  imports: [SettingChoiceComponent, SettingSwitchComponent, SettingTextComponent, StatusSettingComponent],
  template: `
    <setting-switch label="Sound" [binding]="sound" />
    <setting-choice label="Port" missing="Not connected" [options]="ports" [binding]="port" />
    <setting-text label="Name" [binding]="name" />
    <status-setting label="Chat" [binding]="status" />
  `,
})
class OfflineSettingsComponent {
  protected readonly ports = ports;
  protected readonly sound = this.bind(false);
  protected readonly port = this.bind('COM7');
  protected readonly name = this.bind('Printer');
  protected readonly status = this.bind<PresenceStatusMessages>({ ...noStatusMessages, status: 'Online' });

  private bind<T>(stored: T) {
    return bindRequest<T>(
      computed(() => stored),
      () => Promise.reject('No connection'),
    );
  }
}

it('shows again what holds when a change is refused at once, and keeps what was typed', async () => {
  const publishError = vi.fn();
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('de') };
  TestBed.configureTestingModule({
    providers: [
      { provide: NotificationService, useValue: { publishError } },
      { provide: TranslateService, useValue: texts },
    ],
  });
  const fixture = TestBed.createComponent(OfflineSettingsComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const sound = screen.getByRole<HTMLInputElement>('switch', { name: 'Sound' });
  const port = screen.getByRole<HTMLSelectElement>('combobox', { name: 'Port' });
  const name = screen.getByRole<HTMLInputElement>('textbox', { name: 'Name' });
  const message = screen.getAllByRole<HTMLInputElement>('textbox', { name: 'option-text.message' })[0]!;
  const shown = () => [
    sound.checked,
    port.selectedOptions[0]?.textContent?.trim(),
    name.value,
    message.value,
  ];
  expect(shown()).toEqual([false, 'Not connected', 'Printer', '']);

  sound.click();
  port.selectedIndex = 1;
  port.dispatchEvent(new Event('change'));
  name.value = 'Scanner';
  name.dispatchEvent(new Event('input'));
  // Browsers tell both when somebody presses Enter.
  name.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  name.dispatchEvent(new Event('change'));
  message.value = 'Upstairs';
  message.dispatchEvent(new Event('input'));
  message.dispatchEvent(new Event('change'));
  await vi.waitFor(() => expect(publishError).toHaveBeenCalledTimes(4));
  await fixture.whenStable();
  expect(shown()).toEqual([false, 'Not connected', 'Scanner', 'Upstairs']);
  fixture.destroy();
});

it.each([
  ['a value that was corrected before it was refused is no problem any more', 'Printer', undefined],
  ['a request without a value says that it was refused, whatever was asked for since', undefined, 'Not now'],
])('%s', async (_what, stored, problem) => {
  const publishError = vi.fn();
  TestBed.configureTestingModule({
    providers: [{ provide: NotificationService, useValue: { publishError } }],
  });
  const first = Promise.withResolvers<void>();
  const request = vi.fn(async (): Promise<void> => {}).mockReturnValueOnce(first.promise);
  const binding = TestBed.runInInjectionContext(() =>
    bindRequest(signal<string | undefined>(stored), request, { errorKey: 'Not now' }),
  );
  const outdated = binding.set('Scanner?');
  const corrected = binding.set('Scanner');
  first.reject(new Error());
  await Promise.all([outdated, corrected]);
  expect([binding.problem?.()?.key, publishError.mock.calls.length]).toEqual([problem, problem ? 1 : 0]);
});

it('a switch does what it offered when it was pressed', async () => {
  TestBed.configureTestingModule({
    providers: [englishTexts, { provide: NotificationService, useValue: {} }],
  });
  const [stored, set] = [signal(false), vi.fn(async (_value: boolean) => {})];
  const binding = { value: stored, processing: signal(false), set };
  const fixture = TestBed.createComponent(SettingSwitchComponent);
  fixture.componentRef.setInput('text', 'Do not disturb');
  fixture.componentRef.setInput('binding', binding);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const box = screen.getByRole<HTMLInputElement>('switch', { name: 'Do not disturb' });
  box.dispatchEvent(new Event('pointerdown'));
  stored.set(true);
  await fixture.whenStable();
  box.click();
  expect([set.mock.calls.length, set.mock.lastCall?.[0], box.checked]).toEqual([1, true, true]);
  fixture.destroy();
});
