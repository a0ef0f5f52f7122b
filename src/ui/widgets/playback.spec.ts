import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { PlaybackDirective } from './playback';

@Component({
  imports: [PlaybackDirective],
  template: `
    <div role="list">
      @if (inSight()) {
        <audio #sound="playback" playback src="message.ogg"></audio>
        {{ sound.playing() ? 'playing' : 'silent' }}
      }
    </div>
  `,
})
class ListComponent {
  readonly inSight = signal(true);
}

it('goes on while its player is scrolled away, and is found again by the next one', async () => {
  const list = TestBed.createComponent(ListComponent);
  document.body.append(list.nativeElement);
  await list.whenStable();
  const sounds = () => [...list.nativeElement.querySelectorAll('audio')];
  const [sound] = sounds();
  sound.dispatchEvent(new Event('play'));
  list.componentInstance.inSight.set(false);
  await list.whenStable();
  expect(sounds()).toEqual([sound]);
  list.componentInstance.inSight.set(true);
  await list.whenStable();
  expect([sounds(), list.nativeElement.textContent.trim()]).toEqual([[sound], 'playing']);

  list.componentInstance.inSight.set(false);
  await list.whenStable();
  sound.dispatchEvent(new Event('pause'));
  expect(sounds()).toEqual([]);
});
