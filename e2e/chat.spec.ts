/*
 * Plays chats and rooms through in one or two browser pages, where what one person does has to
 * show up at the other. The helpers open a conversation, write into its box and press the buttons
 * of a message; the tests combine them with `control`, which cuts sockets, delays or refuses
 * requests and ends sessions on the server. Most of the waiting is done by locators, which are
 * looked up anew at each use and so outlast reloads and redrawn messages. A plain count or text
 * read does not wait, so something that proves the moment has come stands before it.
 */
import type { Page, Route } from 'playwright-core';
import { describe, expect, it, vi } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { menuButton } from './support/login';
import { ownServer, type User, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna, jonas, lena] = users;

/**
 * Returns only when the message box is there, so callers can write at once. The partner's name may
 * stand on several buttons, of which the first is taken.
 */
async function openChat(user: User, partner: string): Promise<Page> {
  const page = await app.open({ user });
  await page.getByRole('button', { name: partner }).first().click();
  await boxOf(page).waitFor();
  return page;
}

/**
 * The pattern leaves out who is written to, so it fits people and rooms alike. Playwright refuses
 * to act on a locator with two matches, so just one such box may be showing.
 */
const boxOf = (page: Page) => page.getByRole('textbox', { name: /^Nachricht an/ });

/**
 * Types into the box without emptying it, so a draft that is there is sent along: with "Noch ein
 * Gedanke" in the box, writing ", wieder da" sends "Noch ein Gedanke, wieder da". It returns after
 * Enter and does not wait for the message to be sent.
 */
async function write(page: Page, text: string): Promise<void> {
  await boxOf(page).click();
  await page.keyboard.type(text);
  await page.keyboard.press('Enter');
}

const unreadOf = (page: Page, partner: string) =>
  page
    .getByRole('region', { name: 'Kontakte' })
    .locator('person-row', { hasText: partner })
    .getByLabel(/ungelesen/);

/**
 * Rooms are reached over a button of their own first; after that this ends like openChat, with the
 * box ready.
 */
async function openRoom(user: User, name: string): Promise<Page> {
  const page = await app.open({ user });
  await page.getByRole('button', { name: 'Räume' }).first().click();
  await page.getByRole('button', { name }).first().click();
  await boxOf(page).waitFor();
  return page;
}

/** Buttons appear when somebody points at the message, which older ones that arrive still push away. */
const press = (page: Page, message: string, name: string) =>
  vi.waitFor(async () => {
    const entry = page.getByRole('article').filter({ hasText: message }).first();
    await entry.getByText(message).first().hover();
    // The short limit ends a try whose button has moved away, so that the next one looks for the
    // message and points at it again.
    await entry.getByRole('button', { name, exact: true }).click({ timeout: 5000 });
  }, 60_000);

/**
 * The number belongs to the name, so a reaction that was counted twice would not be found.
 */
const reactionTo = (page: Page, message: string) =>
  page.getByRole('article').filter({ hasText: message }).getByRole('button', { name: '👍 1' });

async function thumbsUp(page: Page, message: string): Promise<void> {
  await press(page, message, 'Reagieren');
  await page.getByPlaceholder('Emoji suchen').fill('daumen hoch');
  await page.getByTitle('Daumen hoch').first().click();
}

describe.runIf(ownServer)('chat', () => {
  it('lets two people write, answer, react, edit and delete', async () => {
    const [one, other] = await Promise.all([openChat(anna, 'Jonas Keller'), openChat(jonas, 'Anna Berg')]);
    await write(one, 'Ist <b>Großmann</b> schon da?');
    // The message is looked for with its angle brackets, so this finds it only if they are shown
    // as text and not taken for markup.
    await press(other, 'Ist <b>Großmann</b> schon da?', 'Antworten');
    await write(other, 'Seit zehn');

    await thumbsUp(one, 'Seit zehn');
    await other.getByRole('button', { name: '👍 1' }).waitFor();
    await expect.poll(() => unreadOf(other, 'Anna Berg').count()).toBe(0);

    await boxOf(other).click();
    // In the empty box this key takes up one's last message for editing, with the caret at its
    // end: "Seit zehn" becomes "Seit zehn Uhr".
    await other.keyboard.press('ArrowUp');
    await other.keyboard.type(' Uhr');
    await other.keyboard.press('Enter');
    await one.getByText('Seit zehn Uhr').waitFor();

    // The box is switched off under the keyboard of whoever comes too late.
    await write(one, '/todo Halle aufschließen');
    const [hers, his] = [one, other].map((page) => page.getByRole('checkbox', { name: 'Aufgabe erledigt' }));
    // The focus has to be in his box before she clicks hers, as the case to be seen is a box that
    // is disabled while it has the focus.
    await his!.focus();
    await hers!.click();
    await expect.poll(() => his!.isDisabled()).toBe(true);

    await expectAccessible(one, 'app-timeline');
    await expectAccessible(one, 'rich-text-editor');

    await press(one, 'Seit zehn Uhr', 'Antworten');
    await one.keyboard.type('Danke');
    const quote = one.getByRole('textbox', { name: 'Zitat' });
    expect(await quote.inputValue()).toBe('Seit zehn Uhr');
    await press(other, 'Seit zehn Uhr', 'Weitere Aktionen');
    await other.getByRole('menuitem', { name: 'Für alle löschen' }).click();
    const question = other.getByRole('alertdialog');
    await question.getByText('Seit zehn Uhr').waitFor();
    await question.getByRole('button', { name: 'Löschen' }).click();
    await one.getByText('Seit zehn Uhr').waitFor({ state: 'detached' });
    // Deleting the message for everybody also takes it out of an answer that is still being
    // written; what she typed below the quote stays.
    await quote.waitFor({ state: 'detached' });
    expect(await boxOf(one).innerText()).toBe('Danke');
  });

  it('brings a message to somebody else and makes a task of it', async () => {
    const one = await openChat(anna, 'Jonas Keller');
    await write(one, 'Angebot für Halle 4 prüfen');
    // The menu goes when the server has taken the message, which is drawn anew then.
    const choose = (name: string) =>
      vi.waitFor(async () => {
        await press(one, 'Angebot für Halle 4 prüfen', 'Weitere Aktionen');
        // The way to the menu leads out of the message.
        await one.getByRole('menuitem', { name: 'Text kopieren' }).hover({ timeout: 5000 });
        await one.getByRole('menuitem', { name }).click({ timeout: 5000 });
      }, 60_000);
    await choose('Aufgabe daraus machen');
    await one.getByRole('checkbox', { name: 'Aufgabe erledigt' }).last().waitFor();

    await choose('Weiterleiten');
    await one.getByPlaceholder('Name, Raum oder Chat-Adresse').fill('Lena');
    await one.locator('start-new-chat').getByRole('button', { name: /^Lena/ }).click();
    await one.getByRole('textbox', { name: /^Nachricht an Lena/ }).waitFor();
    // The same text stands in the chat it came from, so a copy that is not visible must not count;
    // first() alone could pick that one.
    await one
      .getByText('Angebot für Halle 4 prüfen', { exact: true })
      .filter({ visible: true })
      .first()
      .waitFor();
  });

  it('loses no message with the line or the window', async () => {
    const [one, other] = await Promise.all([openChat(anna, 'Jonas Keller'), openChat(jonas, 'Anna Berg')]);
    // Nothing gets into the database before the page is reloaded.
    await one.evaluate(() => {
      IDBDatabase.prototype.transaction = () => ({ objectStore: () => ({ put: () => ({}) }) }) as never;
    });
    await write(one, 'Schnell noch');
    await one.reload();
    await other.getByText('Schnell noch').waitFor();
    await boxOf(one).waitFor();

    app.expectErrors(/WebSocket/, /503/);
    // Refusing comes before cutting; the other way round the page could connect again between the
    // two.
    await control.refuseSockets({ refuse: true });
    await control.cutSockets({ user: anna.name });
    await thumbsUp(one, 'Schnell noch');
    await reactionTo(one, 'Schnell noch').waitFor();
    await write(one, 'Aus dem Tunnel');
    await one.getByText('Wird gesendet, sobald es geht').waitFor();
    await one.keyboard.type('Noch ein Gedanke');
    // Sockets are still refused during this reload, so the message, the reaction and the draft
    // have to outlast it without help from a connection.
    await one.reload();
    await control.refuseSockets({ refuse: false });

    await other.getByText('Aus dem Tunnel').waitFor();
    await reactionTo(other, 'Schnell noch').waitFor();
    await boxOf(one).getByText('Noch ein Gedanke').waitFor();
    await write(one, ', wieder da');
    await other.getByText('Noch ein Gedanke, wieder da').waitFor();
    // A message that is sent again after the connection returns must not appear twice; the text
    // after it has arrived by now, so counting once is enough.
    expect(await other.locator('app-timeline').getByText('Aus dem Tunnel').count()).toBe(1);
  });

  it('gives back what was half written, after an edit and when its tab has closed', async () => {
    const one = await openChat(anna, 'Jonas Keller');
    await write(one, 'Treffen um neun');
    await one.keyboard.type('Halb fertig');
    const file = { name: 'Skizze.txt', mimeType: 'text/plain', buffer: Buffer.from('o') };
    await one.locator('message-box-menu input[type=file]').setInputFiles(file);
    const chosen = one.locator('box-files').getByRole('link', { name: file.name });
    await chosen.waitFor();
    // The edit needs the box, which holds a draft and a file at this moment. Both have to step
    // aside and come back when the edit is sent, which the waits for `draft` and `chosen` below
    // check.
    await press(one, 'Treffen um neun', 'Bearbeiten');
    await one.keyboard.type(' Uhr');
    await one.keyboard.press('Enter');
    await one.getByRole('article').getByText('Treffen um neun Uhr').waitFor();
    const draft = boxOf(one).getByText('Halb fertig', { exact: true });
    await draft.waitFor();
    // The first letter goes behind what is there, however soon it comes.
    const typeAtOnce = (field: HTMLElement) => {
      // All of this runs in the page without a pause, so the page gets no time between the focus
      // and the letter. Without a selection the caret has to be set by the focus itself; if it
      // landed in front, the box would hold "!Halb fertig" and the exact match below would fail.
      field.blur();
      getSelection()?.removeAllRanges();
      field.focus();
      document.execCommand('insertText', false, '!');
    };
    await boxOf(one).evaluate(typeAtOnce);
    await boxOf(one).getByText('Halb fertig!', { exact: true }).waitFor();
    await one.keyboard.press('Backspace');
    await chosen.waitFor();

    // Whoever comes back goes on writing, whatever they did there before.
    await press(one, 'Treffen um neun Uhr', 'Weitere Aktionen');
    await one.getByRole('menuitem', { name: 'Für alle löschen' }).click();
    await one.getByRole('alertdialog').getByRole('button', { name: 'Löschen' }).click();
    await one.getByText('Treffen um neun Uhr').waitFor({ state: 'detached' });
    await one.getByRole('button', { name: 'Emil Lindqvist' }).first().click();
    await one.getByRole('textbox', { name: 'Nachricht an Emil Lindqvist' }).waitFor();
    await one.getByRole('button', { name: 'Jonas Keller' }).first().click();
    // Returning to the chat also has to put the focus back: the focused element must be one that
    // contains the draft.
    await expect.poll(() => draft.evaluate((text) => document.activeElement?.contains(text))).toBe(true);

    await one.getByRole('tab', { name: 'Jonas Keller' }).focus();
    // On a focused tab this key closes it. The draft disappears with the tab and has to be there
    // again when the chat is opened anew.
    await one.keyboard.press('Delete');
    await draft.waitFor({ state: 'detached' });
    await one.getByRole('button', { name: 'Jonas Keller' }).first().click();
    await draft.waitFor();

    // It can still become a task.
    await one.getByRole('button', { name: 'Datei, Umfrage oder Aufgabe' }).click();
    await one.getByRole('menuitem', { name: 'Aufgabe' }).click();
    // The draft goes out as a task, so its text has to turn up in a message that has a checkbox.
    await one.keyboard.press('Enter');
    const task = one.getByRole('article').filter({ hasText: 'Halb fertig' });
    await task.getByRole('checkbox', { name: 'Aufgabe erledigt' }).waitFor();
  });

  it('says at a tab how much is new there, which a finger opens, and where the cross comes with the mouse', async () => {
    const page = await openChat(lena, 'Nele Petersen');
    const [tab, other] = ['Nele Petersen', 'Ruth Abendroth'].map((name) => page.getByRole('tab', { name }));
    await page.getByRole('button', { name: 'Ruth Abendroth' }).first().click();
    const placeOfNumber = async () => {
      // Nele's tab has to be in the background when her messages come, since its number tells what
      // has not been read there. So the other tab must be selected before each call.
      await page.getByRole('tab', { name: 'Ruth Abendroth', selected: true }).waitFor();
      await control.writeChat({ from: 'nele', to: 'lena', text: 'Noch eine Frage', times: 2 });
      const { x, y, width, height } = (await tab!.getByText(/^[1-9]$/).boundingBox())!;
      // The middle of the number is returned as bare coordinates, because the element under them
      // may be another one as soon as the mouse is there.
      return { x: x + width / 2, y: y + height / 2 };
    };
    // Raw touch events through the DevTools protocol reach whatever lies at the point, without the
    // mouse movement that would bring the cross.
    const browser = await page.context().newCDPSession(page);
    const touchPoints = [await placeOfNumber()];
    // Start and end are sent without waiting in between, which keeps the touch a short tap.
    await Promise.all([
      browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints }),
      browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
    ]);
    await page.getByRole('tab', { name: 'Nele Petersen', selected: true }).waitFor();

    // The touch has selected Nele's tab, so the other one has to be chosen again before a new
    // number can appear.
    await other!.click();
    const { x, y } = await placeOfNumber();
    // The same place as before, but with the mouse: now the cross is there, and the click closes
    // the tab instead of opening it.
    await page.mouse.click(x, y);
    await tab!.waitFor({ state: 'detached' });
  });

  it('goes on with what is half written after a look at the own status, the menu and a group', async () => {
    const page = await openChat(anna, 'Jonas Keller');
    await boxOf(page).click();
    await page.keyboard.type('Um');
    const ownStatus = page.getByRole('button', { name: /^Anna Berg/ });
    for (const [button, word] of [
      [ownStatus, ' vier'],
      [menuButton(page), ' bin'],
    ] as const) {
      await button.click();
      // The focus has to have moved into the popup before Escape is pressed, or the key would go
      // to whatever had it before.
      const popup = page.locator('[data-area=Popup], [data-area=Navigation]').locator(':focus');
      await popup.waitFor();
      await page.keyboard.press('Escape');
      await popup.waitFor({ state: 'detached' });
      // Nothing clicks the box here, so the word arrives only if closing the popup has given the
      // focus back. The pieces add up to "Um", " vier", " bin" and " ich da".
      await page.keyboard.type(word);
    }
    await page.getByRole('button', { name: /^Empfang/ }).click();
    await page.keyboard.type(' ich da');
    await expect.poll(() => boxOf(page).innerText()).toBe('Um vier bin ich da');
  });

  it('sends a message once its file is there, and keeps its tab open until then', async () => {
    const [one, other] = await Promise.all([openChat(anna, 'Jonas Keller'), openChat(jonas, 'Anna Berg')]);
    const arrival = Promise.withResolvers<void>();
    await one.route(/chatUpload/, async (route) => {
      // The upload stays here until `arrival` is resolved, so the time before the file is there
      // lasts as long as the checks need it.
      await arrival.promise;
      await route.continue();
    });
    const file = { name: 'Aufmaß.txt', mimeType: 'text/plain', buffer: Buffer.from('12 m') };
    await one.locator('message-box-menu input[type=file]').setInputFiles(file);
    await one.getByRole('progressbar', { name: file.name }).waitFor();
    const tab = one.getByRole('tab', { name: 'Jonas Keller' });
    await tab.press('Delete');
    // Reading the attribute needs the tab, so null tells two things: Delete has not closed it, and
    // it does not offer the key while the upload runs.
    await expect.poll(() => tab.getAttribute('aria-keyshortcuts')).toBe(null);
    await write(one, 'Das Aufmaß');
    await boxOf(one).getByText('Das Aufmaß').waitFor({ state: 'detached' });
    await one.getByRole('progressbar', { name: file.name }).waitFor();
    await write(one, 'Kommt gleich');
    await other.getByText('Kommt gleich', { exact: true }).waitFor();
    // Counting does not wait, so the zero gets its weight from the later message, which has
    // already arrived. Had the first one gone without its file, it would be there too.
    expect(await other.getByText('Das Aufmaß', { exact: true }).count()).toBe(0);

    arrival.resolve();
    // Whoever looks elsewhere is notified as well.
    await other.getByRole('main').getByText('Das Aufmaß', { exact: true }).waitFor();
    await other.getByRole('link', { name: file.name }).waitFor();

    // What was written for a file never goes without it.
    app.expectErrors(/No slot received/);
    await control.refuse({ path: '/chat/uploadSlot', refuse: true });
    await one.locator('message-box-menu input[type=file]').setInputFiles({ ...file, name: 'Rechnung.txt' });
    const retry = one.getByRole('button', { name: 'Erneut versuchen' });
    await retry.waitFor();
    await write(one, 'Hier die Rechnung');
    await control.refuse({ path: '/chat/uploadSlot', refuse: false });
    await retry.click();
    // With its file missing, the Enter before sent nothing and left the text in the box. This adds
    // to it, and both parts go out as one message together with the file.
    await write(one, ', danke');
    await other.getByRole('link', { name: 'Rechnung.txt' }).waitFor();
    await other.getByRole('main').getByText('Hier die Rechnung, danke', { exact: true }).waitFor();
    // The counterpart to the first attempt: with no upload left, the same key does close the tab.
    await tab.press('Delete');
    await tab.waitFor({ state: 'detached' });
  });

  it('brings an edit and what it interrupts, whatever is open when their files are there', async () => {
    const [one, other] = await Promise.all([openChat(anna, 'Jonas Keller'), openChat(jonas, 'Anna Berg')]);
    const choose = async (name: string) => {
      const file = { name, mimeType: 'text/plain', buffer: Buffer.from('12 m') };
      await one.locator('message-box-menu input[type=file]').setInputFiles(file);
      await one.getByRole('progressbar', { name }).waitFor();
    };
    const arrival = Promise.withResolvers<void>();
    const holdBack = async (route: Route) => {
      await arrival.promise;
      // The reload below abandons requests that are held here, and continuing one of those fails.
      // Without the catch that would end as an unhandled rejection.
      await route.continue().catch(() => {});
    };
    // This message has to be with the other person before uploads are held back, since it is the
    // one that is edited later.
    await write(one, 'Der Plan');
    await other.getByText('Der Plan', { exact: true }).first().waitFor();
    await one.route(/chatUpload/, holdBack);
    await choose('Vertrag.txt');
    await write(one, 'Hier der Vertrag');
    await choose('Muster.txt');
    await one.keyboard.type('Und ein Muster');
    await press(one, 'Der Plan', 'Bearbeiten');
    // The draft takes its file along when the edit pushes it aside. Waiting for an empty box keeps
    // "Lageplan.txt" apart from "Muster.txt".
    await expect.poll(() => one.locator('box-files').getByRole('progressbar').count()).toBe(0);
    await choose('Lageplan.txt');
    await one.keyboard.type(' mit Bild');
    await one.keyboard.press('Enter');
    await boxOf(one).getByText('Und ein Muster', { exact: true }).waitFor();
    await one.getByRole('progressbar', { name: 'Muster.txt' }).waitFor();

    // A question the page may ask before it is left is answered with yes, so that the reload goes
    // through.
    one.on('dialog', (dialog) => dialog.accept());
    // Another chat is open when the files get through, so neither message can rely on its own chat
    // being shown.
    await one.getByRole('button', { name: 'David Okafor' }).first().click();
    await one.getByRole('textbox', { name: 'Nachricht an David Okafor' }).waitFor();
    await one.reload();
    // The route outlasts the reload. With the promise resolved, it passes on whatever the new
    // document uploads without holding it.
    arrival.resolve();
    const shown = other.locator('app-timeline');
    await shown.getByText('Hier der Vertrag', { exact: true }).waitFor();
    await shown.getByText('Der Plan mit Bild').waitFor();
    for (const name of ['Vertrag.txt', 'Lageplan.txt']) await shown.getByRole('link', { name }).waitFor();
    // The two messages were sent with Enter and arrive; the draft never was, so it must stay with
    // its writer, file included.
    expect(await shown.getByText('Und ein Muster').count()).toBe(0);

    await one.getByRole('button', { name: 'Jonas Keller' }).first().click();
    await boxOf(one).getByText('Und ein Muster', { exact: true }).waitFor();
    await one.locator('box-files').getByRole('link', { name: 'Muster.txt' }).waitFor();
  });

  it('shows a picture in the whole window, and brings closer what one points at', async () => {
    const page = await openChat(anna, 'Jonas Keller');
    // A screenshot has the proportions of the window, so shown whole it takes up the full width,
    // which the first check relies on.
    const file = { name: 'Plan.png', mimeType: 'image/png', buffer: await page.screenshot() };
    await page.locator('message-box-menu input[type=file]').setInputFiles(file);
    await page.locator('box-files').getByRole('button', { name: file.name, exact: true }).click();
    const picture = page.locator('media-preview').getByRole('img', { name: file.name });
    const [x, y] = [900, 300];
    await page.mouse.move(x, y);
    const look = async () => {
      const box = (await picture.boundingBox())!;
      // Tells which part of the picture lies under the mouse, as a share of its width and height.
      // If it starts at 0 and is 1280 wide, x = 900 gives 0.70; grown to 1600, its left edge must
      // be at -225 to give 0.70 again. Two decimals leave room for rounding.
      const pointedAt = [(x - box.x) / box.width, (y - box.y) / box.height];
      return { width: box.width, pointedAt: pointedAt.map((part) => part.toFixed(2)) };
    };
    const before = await look();
    expect(before.width).toBe(page.viewportSize()!.width);
    await page.mouse.wheel(0, -100);
    await expect.poll(async () => (await look()).width).toBeGreaterThan(before.width);
    expect((await look()).pointedAt).toEqual(before.pointedAt);
  });

  it('corrects what is still on its way', async () => {
    const [one, other] = await Promise.all([openChat(anna, 'Jonas Keller'), openChat(jonas, 'Anna Berg')]);
    app.expectErrors(/WebSocket/, /503/);
    await control.refuseSockets({ refuse: true });
    await control.cutSockets({ user: anna.name });
    await write(one, 'Rückruf um acht');
    // The message has not left yet, and still this key takes it up for editing like one that was
    // sent.
    await one.keyboard.press('ArrowUp');
    await one.keyboard.type(' Uhr');
    await one.keyboard.press('Enter');
    await one.getByRole('article').getByText('Rückruf um acht Uhr').waitFor();
    await control.refuseSockets({ refuse: false });
    // The second half of the pattern would catch an " Uhr" sent as a message of its own. Comparing
    // the whole list then rules out that, a second copy and the uncorrected text.
    const shown = other.locator('app-timeline').getByText(/Rückruf um acht|^ ?Uhr/);
    await expect.poll(() => shown.allTextContents()).toEqual(['Rückruf um acht Uhr (bearbeitet)']);
  });

  it('shows both the same order when they write fast while sessions end and sockets open slowly', async () => {
    const [one, other] = await Promise.all([openChat(anna, 'Jonas Keller'), openChat(jonas, 'Anna Berg')]);
    app.expectErrors(/WebSocket/);
    await control.delay({ path: 'websocket', msecs: 1500 });
    const written = (name: string) => Array.from({ length: 9 }, (_, index) => `${name} ${index + 1}`);
    const writeAll = async (page: Page, name: string) => {
      for (const [index, text] of written(name).entries()) {
        // With nine texts this holds for index 2 and 7, so each writer has the sessions ended
        // before the third and the eighth message.
        if (index % 5 === 2) await control.endSessions();
        await write(page, text);
      }
    };
    await Promise.all([writeAll(one, 'Ruf'), writeAll(other, 'Echo')]);
    await control.delay({ path: 'websocket', msecs: 0 });

    const shown = (page: Page) =>
      page
        .locator('app-timeline')
        .getByText(/^(Ruf|Echo) \d+$/)
        .allTextContents();
    const of = (texts: readonly string[], name: string) => texts.filter((text) => text.startsWith(name));
    // Two writers with nine messages each make 18; fewer means some are still missing, more that
    // some came twice.
    await expect.poll(async () => (await shown(one)).length).toBe(18);
    // What is still on its way may move.
    await vi.waitFor(async () => expect(await shown(other)).toEqual(await shown(one)), 60_000);
    const texts = await shown(one);
    // Equal lists could still be wrong in the same way, so each writer's messages are compared
    // with the order of writing. How the two mix is left open.
    expect([of(texts, 'Ruf'), of(texts, 'Echo')]).toEqual([written('Ruf'), written('Echo')]);
    for (const page of [one, other]) {
      await page.getByRole('button', { name: 'Zum Neuesten' }).waitFor({ state: 'detached' });
    }
  });

  it('leaves whoever was removed from a room outside, also after a reload', async () => {
    const room = 'Projekt Nordlicht';
    const [owner, member] = await Promise.all([openRoom(jonas, room), openRoom(anna, room)]);
    app.expectErrors(/does not answer this now/);
    // The message has to fail while Anna is still a member, so that there is something unsent to
    // look for after she has been removed.
    await control.refuse({ path: '/chat/send', content: 'ChatSendMessageQueryContent', refuse: true });
    await write(member, 'Kam nie an');
    const unsent = member.getByRole('article').filter({ hasText: 'Kam nie an' }).getByText('Nicht gesendet');
    await unsent.waitFor();
    const removed = owner.getByRole('region', { name: 'Im Raum' }).locator('.row', { hasText: 'Anna Berg' });
    await removed.getByRole('button', { name: 'Mehr' }).click();
    await owner.getByRole('menuitem', { name: 'Aus dem Raum entfernen' }).click();
    await owner.getByRole('alertdialog').getByRole('button', { name: 'Entfernen' }).click();
    const enter = member.getByRole('button', { name: 'Raum betreten' });
    await enter.waitFor();
    await member.reload();
    await enter.waitFor();
    await unsent.waitFor();
    // Only her own unsent message may be left; one article more would be something from the room
    // she can no longer see.
    expect(await member.getByRole('article').count()).toBe(1);
    await removed.waitFor({ state: 'detached' });
  });

  it('takes what is typed right after accepting an invitation for the password of the room', async () => {
    const room = 'Vertriebsinnendienst';
    const [member, guest] = await Promise.all([openRoom(anna, room), openChat(lena, 'Anna Berg')]);
    // Anna is inside before the password is set, so it is the guest who meets it on joining.
    await control.protectRoom({ room, password: 'geheim' });
    await member.getByRole('button', { name: 'Einladen' }).click();
    await member.getByPlaceholder('Name oder Chat-Adresse').fill('Lena');
    await member.keyboard.press('Enter');
    await member.locator('room-invite').getByRole('button', { name: 'Einladen' }).click();
    app.expectErrors(/Password required/);
    await guest.getByRole('button', { name: 'Beitreten' }).click();
    // No wait for a password field stands here, since keys that follow the click at once are what
    // is tested. Until then the guest has the chat with Anna open, where they must not end up.
    await guest.keyboard.type('geheim');
    await guest.keyboard.press('Enter');
    await guest.getByRole('region', { name: 'Im Raum' }).getByText('Jonas Keller').waitFor();
  });
});
