/*
 * Checks how notifications of messages and calls behave while somebody uses them: answering,
 * reacting, aiming, typing and hearing. Each test opens a page for one user, then has the server's
 * control send messages or calls from others and watches the cards that appear. The tests share
 * one TestApp and its server, so calls to anna are ended after each of them. All of them run only
 * if ownServer is truthy.
 */
import { afterEach, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { closeNotifications, mainWindow, menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
// Runs after failed tests, too, so a call left ringing does not reach into the next one. Handing
// back the result lets Vitest wait for it.
afterEach(() => app.server.control.endCalls({ user: 'anna', reason: 'Ended' }));

it.runIf(ownServer)('a message can be answered where it is told', async () => {
  const page = await app.open({ user: users[0], scheme: 'dark' });
  await mainWindow(page).waitFor();
  await app.server.control.writeChat({ from: 'jonas', to: 'anna', text: 'Telefonieren wir um 14 Uhr?' });

  const notification = page.getByRole('status').filter({ hasText: 'Telefonieren wir um 14 Uhr?' });
  await notification.getByLabel('Antworten').fill('Gerne');
  // Long enough for the message to count as read.
  await page.waitForTimeout(3000);
  // A click elsewhere must not close a card that holds an unsent answer. The same click further
  // down, with the field empty again, does close it.
  await mainWindow(page).click();
  expect(await notification.getByLabel('Antworten').inputValue()).toBe('Gerne');
  await notification.getByLabel('Antworten').press('Enter');
  // What one writes next is for the same person, until one turns elsewhere.
  await page.keyboard.type('Ich rufe an');
  await page.keyboard.press('Enter');
  await expect.poll(() => notification.getByLabel('Antworten').inputValue()).toBe('');
  await mainWindow(page).click();
  await notification.waitFor({ state: 'detached' });

  await app.server.control.writeChat({ from: 'jonas', to: 'anna', text: 'Bis dann' });
  await notification.page().getByRole('button', { name: 'Bis dann' }).click();
  // Both answers have to stand in the opened chat, which shows that the second was sent to the
  // same person as the first.
  for (const text of ['Gerne', 'Ich rufe an']) await page.getByText(text, { exact: true }).waitFor();
  expect(await notification.count()).toBe(0);
});

it.runIf(ownServer)('whoever takes their time with a message still answers it by keyboard', async () => {
  const page = await app.open({ user: users[0] });
  await mainWindow(page).waitFor();
  await app.server.control.writeChat({ from: 'lena', to: 'anna', text: 'Passt es um drei?' });
  // The unread mark in Lena's row serves as a signal: its disappearance below tells that the
  // message now counts as read.
  const unread = page.locator('person-row', { hasText: 'Lena Hartmann' }).getByLabel(/ungelesen/);
  await unread.first().waitFor();
  const message = page.getByRole('status').filter({ hasText: 'Passt es um drei?' });
  await message.getByRole('button', { name: 'Passt es um drei?' }).focus();
  // Somebody is there.
  await page.keyboard.press('Shift');
  // Once it is read, only the keyboard keeps it there.
  await unread.first().waitFor({ state: 'detached' });
  // Two steps lead from the message's button to its answer field. A further focusable element
  // between them would send the typing elsewhere.
  for (const key of ['Tab', 'Tab']) await page.keyboard.press(key);
  await page.keyboard.type('Gern');
  expect(await message.getByLabel('Antworten').inputValue()).toBe('Gern');
});

it.runIf(ownServer)(
  'a reaction reaches the message for which it was meant, whatever comes meanwhile',
  async () => {
    const page = await app.open({ user: users[0] });
    await mainWindow(page).waitFor();
    // Both functions are called without their object from here on, so they must not depend on
    // "this".
    const { call, writeChat } = app.server.control;
    await writeChat({ from: 'jonas', to: 'anna', text: 'Passt Freitag?' });
    const notices = page.getByRole('status');
    const message = notices.filter({ hasText: 'Passt Freitag?' });
    await message.hover();
    const reaction = message.getByRole('button', { name: '👍' });
    await reaction.hover();
    // The reference for the comparison below and the target for the mouse, taken before anything
    // else arrives.
    const place = (await reaction.boundingBox())!;
    await writeChat({ from: 'jonas', to: 'anna', text: 'Oder kündigen Sie?' });
    await writeChat({ from: 'david', to: 'anna', text: 'Hallo' });
    await call({ from: 'ruth', to: 'anna' });
    // Covers David's message and Ruth's call, one element each, so a count of 2 means that both
    // are on screen. The second message from Jonas is not counted.
    const newcomers = notices
      .filter({ hasText: 'Hallo' })
      .or(page.getByRole('group', { name: 'Ruth Abendroth' }));
    let moves = 0;
    const countWhileAiming = async () => {
      // A hand that aims is never quite still.
      await page.mouse.move(place.x + place.width / 2 + (++moves % 2), place.y + place.height / 2);
      return newcomers.count();
    };
    await expect.poll(countWhileAiming).toBe(2);
    expect(await reaction.boundingBox()).toEqual(place);
    // Pressed without aiming anew, so the click meets whatever now lies at the old place. Had the
    // cards moved, the reaction would go to another message or to none.
    await page.mouse.down();
    await page.mouse.up();
    await page.getByRole('button', { name: 'Jonas Keller' }).first().click();
    const [meant, other] = ['Passt Freitag?', 'Oder kündigen Sie?'].map((text) =>
      page.getByRole('article').filter({ hasText: text }),
    );
    // Waiting for the reaction first gives the next check its worth: count() does not wait, and
    // asked too early it would be 0 in any case.
    await meant!.getByText('👍').waitFor();
    expect(await other!.getByText('👍').count()).toBe(0);
  },
);

it.runIf(ownServer)('a message with a picture stays where one aims at it when somebody calls', async () => {
  const page = await app.open({ user: users[0] });
  await mainWindow(page).waitFor();
  // Once this one is there, others come, too.
  await app.server.control.writeChat({ from: 'david', to: 'anna', text: 'Hallo' });
  await page.getByRole('status').filter({ hasText: 'Hallo' }).waitFor();
  const url = 'https://theirs.example/plan.png';
  const picture = { t: 'ChatMessageEmbed', cf: url, ur: url, mt: 'image/png' };
  // The thumbnail's address comes from the test server, so showing it does not depend on the host
  // named in the message, which lies in a domain reserved for examples.
  const thumbnail = app.server.pageUrl('assets/branding/icon.png');
  const message = { t: 'ChatMessage', sId: 'plan', src: 'jonas@orvane.example', text: url };
  // Hands over a complete message object instead of using writeChat, which is given only sender,
  // receiver and text in these tests, because this message needs an embedded picture.
  await app.server.control.push({
    user: 'anna',
    path: '/chat/subscribe',
    content: { ...message, date: Date.now(), embeds: [{ ...picture, tt: thumbnail }] },
  });
  // Looks for the image and not for the text, so the position is measured on a card that already
  // contains its picture element.
  const card = page.getByRole('status').filter({ has: page.locator('.pictures img') });
  const read = card.getByRole('button', { name: 'Als gelesen markieren' });
  await read.hover();
  const place = await read.boundingBox();
  await app.server.control.call({ from: 'ruth', to: 'anna' });
  // The call has to be visible before measuring again; otherwise the positions would agree merely
  // because nothing had happened yet.
  await page.getByRole('group', { name: 'Ruth Abendroth' }).waitFor();
  expect(await read.boundingBox()).toEqual(place);
});

it.runIf(ownServer)('messages leave the field in sight in which one types', async () => {
  const page = await app.open({ user: users[2] });
  await closeNotifications(page);
  await menuButton(page).click();
  // Accepts both "Menu" and "Menü" as the whole name.
  const menu = page.getByRole('navigation', { name: /^Men[uü]$/ });
  await menu.getByRole('button', { name: 'Benutzer', exact: true }).click();
  await page.getByRole('main').getByText('Jonas Keller').click();
  await page.getByRole('button', { name: 'Bearbeiten', exact: true }).first().click();
  const field = page.getByRole('textbox', { name: 'Benutzername' }).first();
  await field.fill('jonas.keller');
  // Three texts from two senders make six messages, enough to let the notifications pile up beside
  // the form.
  for (const text of ['Hallo', 'Bist du da?', 'Ruf bitte an']) {
    for (const from of ['jonas', 'david']) await app.server.control.writeChat({ from, to: 'lena', text });
  }
  const messages = page.locator('notification-toasts');
  // Compares upper edges: with the field at 300 and the messages at 420, the difference is 120 and
  // passes. Messages that start above the field give a negative number, and polling goes on.
  await expect
    .poll(async () => (await messages.boundingBox())!.y - (await field.boundingBox())!.y)
    .toBeGreaterThan(0);
  expect(await field.evaluate((element) => element === document.activeElement)).toBe(true);
});

it.runIf(ownServer)('a message is heard once, and a call no more, however many tabs are open', async () => {
  // Runs inside each page ahead of the app's own scripts, so it may not use anything from the test
  // around it. It wraps play for all media elements, counts those whose address contains
  // "nachricht" and still plays them. The wrapper is a plain function because "this" must be the
  // element. Each tab keeps its own count, which starts at 0 whenever a document loads.
  const countSounds = () => {
    const { play } = HTMLMediaElement.prototype;
    const page = globalThis as { sounds?: number };
    page.sounds = 0;
    HTMLMediaElement.prototype.play = function () {
      if (this.src.includes('nachricht')) page.sounds!++;
      return play.call(this);
    };
  };
  const first = await app.open({ user: users[0] }, '', countSounds);
  await mainWindow(first).waitFor();
  // A page of the same context shares cookies and storage with the first, so it acts as a second
  // tab of the same login. The init script must be added before goto, as it affects only documents
  // loaded afterwards.
  const second = await first.context().newPage();
  await second.addInitScript(countSounds);
  await second.goto(first.url());
  await mainWindow(second).waitFor();
  await app.server.control.writeChat({ from: 'jonas', to: 'anna', text: 'Bist du da?' });
  const sounds = [first, second].map(async (page) => {
    await page.getByRole('status').filter({ hasText: 'Bist du da?' }).waitFor();
    return page.evaluate(() => (globalThis as { sounds?: number }).sounds!);
  });
  // Both tabs show the message, but only the one opened last has played its sound.
  expect(await Promise.all(sounds)).toEqual([0, 1]);

  // Browsers say so before they let a tab sleep that nobody has looked at for long.
  await second.evaluate(() => document.dispatchEvent(new Event('freeze')));
  await app.server.control.writeChat({ from: 'jonas', to: 'anna', text: 'Hallo?' });
  await first.getByRole('status').filter({ hasText: 'Hallo?' }).waitFor();
  expect(await first.evaluate(() => (globalThis as { sounds?: number }).sounds)).toBe(1);

  await app.server.control.call({ from: 'ruth', to: 'anna' });
  await second.getByRole('button', { name: 'Lautlos' }).click();
  // Muting in one tab has to show in the other, although the click happened only in the second.
  await first.getByRole('button', { name: 'Lautlos', pressed: true }).waitFor();
  await app.server.control.endCalls({ user: 'ruth', reason: 'Ended' });
  await second.close();
});
