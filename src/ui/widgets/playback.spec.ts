import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, expect, it, vi } from 'vitest';
import { FilmDirective, PlaybackDirective, RowsInView } from './playback';
import { SoundPlayerComponent } from './sound-player';
import { englishTexts } from './testing';

afterEach(() => vi.restoreAllMocks());

const rows = { exists: signal(true), inSight: signal(true) };

@Component({
  imports: [PlaybackDirective],
  providers: [
    {
      provide: RowsInView,
      useValue: { isAway: () => rows.exists() && !rows.inSight() } satisfies RowsInView,
    },
  ],
  template: `
    <div role="list">
      @if (rows.exists() && rows.inSight()) {
        <div data-key="call">
          <audio #sound="playback" playback src="message.ogg"></audio>
          {{ sound.playing() ? 'playing' : 'silent' }}
        </div>
      }
    </div>
  `,
})
class ListComponent {
  protected readonly rows = rows;
}

async function playInList() {
  rows.exists.set(true);
  rows.inSight.set(true);
  const list = TestBed.createComponent(ListComponent);
  document.body.append(list.nativeElement);
  await list.whenStable();
  const sounds = (): HTMLAudioElement[] => [...list.nativeElement.querySelectorAll('audio')];
  const [sound] = sounds() as [HTMLAudioElement];
  const pause = vi.spyOn(sound, 'pause').mockImplementation(() => void fireEvent.pause(sound));
  fireEvent.play(sound);
  return { list, sound, sounds, pause };
}

it('goes on while its player is scrolled away, and is found again by the next one', async () => {
  const { list, sound, sounds, pause } = await playInList();
  rows.inSight.set(false);
  await list.whenStable();
  fireEvent.timeUpdate(sound);
  expect(sounds()).toEqual([sound]);
  rows.inSight.set(true);
  await list.whenStable();
  expect([sounds(), list.nativeElement.textContent.trim()]).toEqual([[sound], 'playing']);

  rows.inSight.set(false);
  await list.whenStable();
  expect(pause).not.toHaveBeenCalled();
  fireEvent.pause(sound);
  expect(sounds()).toEqual([]);
});

it('falls silent when its row is deleted, in sight or not', async () => {
  const inSight = await playInList();
  rows.exists.set(false);
  await inSight.list.whenStable();
  expect(inSight.sounds()).toEqual([]);

  const { list, sound, sounds, pause } = await playInList();
  rows.inSight.set(false);
  await list.whenStable();
  rows.exists.set(false);
  fireEvent.timeUpdate(sound);
  expect([pause.mock.calls.length, sounds()]).toEqual([1, []]);
});

@Component({
  imports: [SoundPlayerComponent],
  template: `
    <sound-player url="a.wav" [durationMsecs]="5000" (started)="heard.push('a')" />
    <sound-player url="b.wav" [durationMsecs]="0" (started)="heard.push('b')" />
  `,
})
class PlayersComponent {
  readonly heard: string[] = [];
}

it('counts as heard once it sounds, as loud as the last one', async () => {
  TestBed.configureTestingModule({ providers: [englishTexts] });
  const players = TestBed.createComponent(PlayersComponent);
  document.body.append(players.nativeElement);
  await players.whenStable();
  const { heard } = players.componentInstance;
  const [, second] = players.nativeElement.querySelectorAll('audio') as NodeListOf<HTMLAudioElement>;
  const [level] = screen.getAllByRole('slider', { name: 'Volume', hidden: true });
  fireEvent.input(level!, { target: { value: '0.25' } });

  const error = vi.spyOn(second!, 'error', 'get').mockReturnValue(null);
  const load = vi.spyOn(second!, 'load').mockImplementation(() => void error.mockReturnValue(null));
  const play = vi.spyOn(second!, 'play').mockImplementationOnce(async () => {
    error.mockReturnValue({ code: 2, message: '503' } as MediaError);
    fireEvent.error(second!);
    throw new Error('503');
  });
  const button = screen.getAllByRole('button', { name: 'Play' })[1]!;
  fireEvent.click(button);
  await screen.findByText('Cannot be played');
  expect(heard).toEqual([]);

  play.mockImplementationOnce(async () => {
    if (second!.error) throw new Error('It has to be loaded anew');
  });
  fireEvent.click(button);
  await vi.waitFor(() => expect(play).toHaveBeenCalledTimes(2));
  expect(load).toHaveBeenCalledOnce();
  fireEvent.playing(second!);
  expect([heard, second!.volume]).toEqual([['b'], 0.25]);
  screen.getByText('0:00 / 0:05');
});

@Component({ imports: [FilmDirective], template: '<p><video controls src="film.webm"></video></p>' })
class FilmComponent {}

it('loads a film once more that was out of reach', async () => {
  const page = TestBed.createComponent(FilmComponent);
  await page.whenStable();
  const film: HTMLVideoElement = page.nativeElement.querySelector('video');
  const error = vi.spyOn(film, 'error', 'get').mockReturnValue({ code: 4, message: '503' } as MediaError);
  const load = vi.spyOn(film, 'load').mockImplementation(() => void error.mockReturnValue(null));
  for (let time = 0; time < 2; time++) fireEvent.pointerEnter(film.parentElement!);
  expect(load).toHaveBeenCalledOnce();
});
