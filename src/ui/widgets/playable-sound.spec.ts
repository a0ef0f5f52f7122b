// @vitest-environment node
import { expect, it } from 'vitest';
import { playableSound, soundFile } from './playable-sound';

const data = 'https://phone.example/v2/api/data/';

it.each([
  ['call.dat?id=7&download=true', 'id=7&download=false&forceWav=hd&mp3=true'],
  ['call.dat?id=7', 'id=7&forceWav=hd&mp3=true'],
  ['call.dat?forceWav=sd', 'forceWav=sd'],
])('a sound of the server is asked for in a form that browsers can play: %s', (stored, played) => {
  expect(playableSound(data + stored)).toBe(`${data}call.dat?${played}`);
  const file = new URL(soundFile(data + stored)).searchParams;
  expect(file.getAll('download')).toEqual(['true']);
});

it('a sound that is here already stays as it is', () => {
  expect(playableSound('blob:https://phone.example/1')).toBe('blob:https://phone.example/1');
});
