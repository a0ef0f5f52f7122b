import { afterEach, beforeEach, expect, it } from 'vitest';
import { dropStrayClicks } from './stray-clicks';

let page: HTMLElement;
let find: (id: string) => Element | null | undefined;
let heard: string[];

beforeEach(() => {
  page = document.body.appendChild(document.createElement('main'));
  page.innerHTML = `
    <button id="menu"><i id="icon"></i>Menu</button> <button id="call">Call</button>
    <label id="label">Name <input id="name" /></label>
    <p id="text">Two words</p> <p id="more">and more</p> <div id="host"></div>`;
  const shadow = page.querySelector('#host')?.attachShadow({ mode: 'open' });
  if (shadow) shadow.innerHTML = '<button id="inside">Play</button><button id="beside">Delete</button>';
  find = (id) => page.querySelector(`#${id}`) ?? shadow?.querySelector(`#${id}`);
  dropStrayClicks(page);
  heard = [];
  for (const type of ['mousedown', 'click', 'dblclick']) {
    page.addEventListener(type, (event) => {
      heard.push(`${type} ${(event.composedPath()[0] as Element).id}`);
    });
  }
});
afterEach(() => page.remove());

/** As browsers report them: each click of a quick series has its number, and one by keyboard has none. */
function click(id: string, detail: number): void {
  for (const type of detail ? ['mousedown', 'click', detail === 2 && 'dblclick'] : ['click']) {
    const event = new MouseEvent(type || '', { detail, bubbles: true, cancelable: true, composed: true });
    if (type) find(id)?.dispatchEvent(event);
  }
}

it.each(['call', 'text', 'inside'])(
  'what the first click brought under the pointer gets no other: %s',
  (id) => {
    click('menu', 1);
    find('menu')?.remove();
    click(id, 2);
    click(id, 3);
    expect(heard).toEqual(['mousedown menu', 'click menu']);
  },
);

it.each([
  ['a double click on one control, wherever in it', 'icon-1 menu-2', 'dblclick menu'],
  ['a double click on a field and its label', 'label-1 name-2', 'dblclick name'],
  ['a double click inside a component', 'inside-1 inside-2', 'dblclick inside'],
  ['three clicks that choose a paragraph', 'text-1 text-2 more-3', 'click more'],
  ['clicks at two places, however quick', 'menu-1 call-1', 'click call'],
  ['the keyboard', 'menu-1 call-0', 'click call'],
])('%s: all arrive', (_, clicks, last) => {
  for (const [id = '', detail] of clicks.split(' ').map((name) => name.split('-'))) click(id, Number(detail));
  expect(heard.at(-1)).toBe(last);
});

it.each([
  ['a menu that it opens', 'aria-haspopup', 'menu'],
  ['a filter that it opens', 'aria-expanded', 'false'],
  ['a microphone that it switches off', 'aria-pressed', 'false'],
])('a double click does no more than its first click: %s', (_, attribute, value) => {
  find('menu')?.setAttribute(attribute, value);
  click('menu', 1);
  click('menu', 2);
  click('menu', 1);
  expect(heard).toEqual(['mousedown menu', 'click menu', 'mousedown menu', 'click menu']);
});
