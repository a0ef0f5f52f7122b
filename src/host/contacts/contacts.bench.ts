import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ContactDatabase } from './database/contact-database';
import { testBook, testEntry } from './testing';

const count = 50_000;
const batch = 1000;
const numberOf = (index: number) => `0221 ${4_000_000 + index}`;

/** How long one call takes, in microseconds. */
function measure(times: number, run: (index: number) => void): number {
  const start = performance.now();
  for (let index = 0; index < times; index++) run(index);
  return (1000 * (performance.now() - start)) / times;
}

/** Who calls has to be known before it rings, however many contacts somebody has. */
export async function bench() {
  const folder = mkdtempSync(join(tmpdir(), 'contacts-'));
  const path = join(folder, 'contacts.db');
  try {
    const database = new ContactDatabase(path, 'key');
    const book = testBook('a');
    for (let first = 0; first < count; first += batch) {
      const entries = Array.from({ length: batch }, (_, index) =>
        testEntry(`Person ${first + index}`, {
          firstName: `Name ${(first + index) % 997}`,
          companyName: `Company ${(first + index) % 101}`,
          address: { phone1: numberOf(first + index), mobile1: `+49 171 ${first + index}` },
        }),
      );
      database.storeContacts([book], '1', false, entries);
    }
    database.cleanupAddressbook([book], '1');
    const page = new Map();
    const byNumber = measure(2000, (index) => {
      if (!database.findByNumber(numberOf((index * 7919) % count), [book], page))
        throw new Error('Not found');
    });
    const byText = measure(20, (index) => database.findByText(`person 4${index}`, [book], 0, 10, page));
    const names = Array.from({ length: count }, (_, index) => `person ${index}`);
    const scan = measure(20, (index) => names.filter((name) => name.includes(`person 4${index}`)));
    database.close();
    const start = performance.now();
    new ContactDatabase(path, 'key').close();
    const opening = performance.now() - start;
    return [
      {
        name: `finding one of ${count} contacts by number`,
        value: byNumber,
        unit: 'µs',
        yardstick: 'a sixtieth of a second',
        yardstickValue: 16_667,
      },
      {
        name: `searching ${count} contacts by text`,
        value: byText,
        unit: 'µs',
        yardstick: 'looking through a list of their names',
        yardstickValue: scan,
      },
      {
        name: `opening ${count} encrypted contacts`,
        value: opening,
        unit: 'ms',
        yardstick: 'a second',
        yardstickValue: 1000,
      },
    ];
  } finally {
    rmSync(folder, { recursive: true });
  }
}
