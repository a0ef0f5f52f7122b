import { Category } from '#api/messages/master-data';
import type { EntityStore } from '../entities/store';
import { tenantId } from './ids';

const names = [
  ['Neukunde', 'New customer'],
  ['Bestandskunde', 'Regular customer'],
  ['Lieferant', 'Supplier'],
  ['Interessent', 'Prospect'],
  ['Presse', 'Press'],
] as const;

/** Labels for customers; the last one is no longer in use. */
export function addCategories(store: EntityStore): void {
  for (const [i, [de, en]] of names.entries()) {
    const name_i18n = new Map([
      ['de', de],
      ['en', en],
    ]);
    const hidden = i === names.length - 1;
    store.put('Category', Category.of({ id: 901 + i, tenantId, name_i18n, hidden, showInFilter: !hidden }));
  }
}

/** Two labels of the same name could not be told apart. */
export function validateCategory(category: Category, store: EntityStore): Record<string, string> | undefined {
  const others = (store.all('Category') as Category[]).filter(({ id }) => id !== category.id);
  const isTaken = others.some(({ name_i18n }) => name_i18n?.get('de') === category.name_i18n?.get('de'));
  return isTaken ? { name_i18n: 'category.error.nameTaken' } : undefined;
}
