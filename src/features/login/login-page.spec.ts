import { expect, it } from 'vitest';
import { displayUrl } from './login-page';

it.each<[string, boolean, string]>([
  ['tqs://phone.example/', true, 'phone.example'],
  ['tq://192.168.0.7:8190/', true, '192.168.0.7:8190'],
  ['https://phone.example/', true, 'https://phone.example/'],
  ['tqs://phone.example/', false, 'tqs://phone.example/'],
])('shows the address %s as people know it (in the iOS shell: %s)', (url, inIosShell, expected) => {
  expect(displayUrl(url, inIosShell)).toBe(expected);
});
