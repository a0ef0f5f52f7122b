import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent } from '@testing-library/dom';
import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { PlaybackDirective } from '#ui/widgets/playback';
import type { Call, CallList } from '../contract/call-model';
import { CallControlService } from '../contract/calls';
import { pauseSoundForCalls } from './quiet-calls';

@Component({ imports: [PlaybackDirective], template: '<audio playback></audio>' })
class MessageComponent {}

it('a voice message pauses for each call that begins, and for none that only rings', async () => {
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  TestBed.configureTestingModule({
    providers: [{ provide: CallControlService, useValue: { ownActiveCalls } }],
  });
  TestBed.runInInjectionContext(pauseSoundForCalls);
  const message = TestBed.createComponent(MessageComponent);
  await message.whenStable();
  const sound: HTMLAudioElement = message.nativeElement.querySelector('audio');
  const pause = vi.spyOn(sound, 'pause').mockReturnValue();
  fireEvent.play(sound);
  const pausesFor = (...calls: readonly Partial<Call>[]) => {
    pause.mockClear();
    ownActiveCalls.trigger({ serverTime: 0, localTime: 0, calls: calls as Call[] });
    return pause.mock.calls.length > 0;
  };
  const first = { callId: '1', personalCallDirection: 'Target' } as const;
  const second = { callId: '2', personalCallDirection: 'Source' } as const;
  expect(pausesFor({ ...first, state: 'Ringing' })).toBe(false);
  expect(pausesFor({ ...first, state: 'Open' })).toBe(true);
  expect(pausesFor({ ...first, state: 'Open' })).toBe(false);
  expect(pausesFor({ ...first, state: 'Hold' }, { ...second, state: 'Ringing' })).toBe(true);
  expect(pausesFor({ ...first, state: 'Open' })).toBe(true);
});
