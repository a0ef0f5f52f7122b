import { afterEach, expect, it } from 'vitest';
import { dayOfMoment, momentOfDay } from './days';

const zones = ['America/Los_Angeles', 'America/New_York', 'Europe/Berlin', 'Asia/Kolkata', 'Asia/Tokyo'];
const own = process.env.TZ;
afterEach(() => {
  if (own === undefined) delete process.env.TZ;
  else process.env.TZ = own;
});

const enteredAs = {
  'by this application': () => momentOfDay(new Date(2026, 0, 1)),
  'as the midnight where somebody was': () => new Date(2026, 0, 1),
};
const cases = Object.keys(enteredAs).flatMap((how) => zones.map((zone) => [how, zone] as const));

it.each(cases)('New Year entered %s in %s is New Year everywhere', (how, zone) => {
  process.env.TZ = zone;
  const moment = enteredAs[how as keyof typeof enteredAs]();
  const read = zones.map((reader) => {
    process.env.TZ = reader;
    const day = dayOfMoment(moment);
    return [day.getFullYear(), day.getMonth(), day.getDate()].join();
  });
  expect(read).toEqual(zones.map(() => '2026,0,1'));
});

it('a day with a time of its own is the day on which that is', () => {
  process.env.TZ = 'Europe/Berlin';
  expect(dayOfMoment(new Date(2026, 0, 1, 23, 17)).getDate()).toBe(1);
});
