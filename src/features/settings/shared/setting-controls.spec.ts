import { Component, computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { bindRequest } from './binding';
import { SettingChoiceComponent, SettingSwitchComponent } from './setting-controls.component';

const ports = ['COM1', 'COM2', 'COM3', 'COM4'].map((label) => ({ value: label, label }));

@Component({
  imports: [SettingChoiceComponent, SettingSwitchComponent],
  template: `
    <setting-switch label="Sound" [binding]="sound" />
    <setting-choice label="Port" missing="Not connected" [options]="ports" [binding]="port" />
  `,
})
class OfflineSettingsComponent {
  protected readonly ports = ports;
  protected readonly sound = this.bind(false);
  protected readonly port = this.bind('COM7');

  private bind<T>(stored: T) {
    return bindRequest<T>(
      computed(() => stored),
      () => Promise.reject('No connection'),
    );
  }
}

it('shows again what holds when a change is refused at once', async () => {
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
  const shown = () => [sound.checked, port.selectedOptions[0]?.textContent?.trim()];
  expect(shown()).toEqual([false, 'Not connected']);

  sound.click();
  port.selectedIndex = 1;
  port.dispatchEvent(new Event('change'));
  await vi.waitFor(() => expect(publishError).toHaveBeenCalledTimes(2));
  await fixture.whenStable();
  expect(shown()).toEqual([false, 'Not connected']);
  fixture.destroy();
});
