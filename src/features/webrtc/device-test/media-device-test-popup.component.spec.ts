import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { afterEach, expect, it, vi } from 'vitest';
import { AudioDeviceConfigService } from '#features/calls/contract/audio-device-config';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import type { Call, CallList } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { DataEventDispatcher } from '#foundation/contract/events';
import { englishTexts } from '#ui/widgets/testing';
import { MediaDeviceTestPopupComponent } from './media-device-test-popup.component';

afterEach(() => vi.unstubAllGlobals());

it.each([
  ['audio', 'Headset', { audio: expect.objectContaining({ deviceId: { exact: 'mic' } }) }],
  ['camera', 'Desk camera', { video: expect.objectContaining({ deviceId: { exact: 'cam' } }) }],
])('tests the chosen device for %s, until a call begins', async (mode, name, constraints) => {
  const getUserMedia = vi.fn(async () => Promise.reject(new DOMException('', 'NotFoundError')));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia, enumerateDevices: async () => [] } });
  const config = { label: 'Headset', inputDeviceId: 'mic', outputDeviceId: 'speaker' };
  const settings = { videoInputDevice: { deviceId: 'cam', label: 'Desk camera' } };
  const ownActiveCalls = new DataEventDispatcher<Pick<CallList, 'calls'>>({ calls: [] });
  TestBed.configureTestingModule({
    providers: [
      { provide: CallControlService, useValue: { ownActiveCalls } },
      englishTexts,
      {
        provide: AudioDeviceConfigService,
        useValue: { selectedConfig: new DataEventDispatcher(config) },
      },
      {
        provide: CallControlSettingsService,
        useValue: { callDeviceSettings: new DataEventDispatcher(settings) },
      },
    ],
  });
  const popup = TestBed.createComponent(MediaDeviceTestPopupComponent, {
    bindings: [inputBinding('mode', () => mode)],
  });
  document.body.append(popup.nativeElement);
  await popup.whenStable();
  expect(screen.getByRole('heading').textContent).toBe(name);

  popup.componentInstance.start();
  await popup.whenStable();
  expect(getUserMedia).toHaveBeenCalledWith(constraints);
  await vi.waitFor(() => expect(screen.getByRole('alert')).toBeTruthy());
  ownActiveCalls.trigger({ calls: [{ state: 'Open' } as Call] });
  await popup.whenStable();
  expect(screen.queryByRole('alert')).toBeNull();
  // Whoever talks may look at their own picture, but would hear themselves in the call.
  expect(screen.queryAllByRole('button').length).toBe(mode === 'camera' ? 1 : 0);
  popup.destroy();
});
