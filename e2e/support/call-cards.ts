/*
 * Finds call cards and their buttons by name, and brings Anna into a running call through the test
 * server and the page. Button names must match exactly, those of cards only in part.
 */
import type { Locator, Page } from 'playwright-core';
import { type Control, users } from './server';

const [anna] = users;

export const button = (place: Page | Locator, name: string) =>
  place.getByRole('button', { name, exact: true });
export const press = (place: Page | Locator, name: string) => button(place, name).click();
export const cardOf = (place: Page | Locator, name: string) => place.getByRole('group', { name });

/** Somebody calls Anna, who talks to them from then on. */
export async function answerCallOf(control: Control, page: Page, from: string, name: string): Promise<void> {
  await control.call({ from, to: anna.name });
  await press(cardOf(page, name), 'Annehmen');
  await cardOf(page, name).getByRole('timer').first().waitFor();
}

export async function choose(card: Locator, more: string): Promise<void> {
  await press(card, 'Mehr');
  await card.page().getByRole('menuitem', { name: more }).click();
}

/** Nothing covers them. */
export const areInSight = (elements: readonly Element[]) =>
  elements.every((element) => {
    // Tests one point near the left edge: with left 100, top 40 and height 20 it is (109, 50). A
    // child found there counts too; outside the viewport nothing is found, which gives false.
    const { height, left, top } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(left + 9, top + height / 2));
  });
