/** Draws the icon style sheet anew from the icon package, after a line was added here: `node tools/run.mjs icons`. */
import { writeFileSync } from 'node:fs';
import lucide from '@iconify-json/lucide/icons.json' with { type: 'json' };

/** The name of our class, and the drawing it shows. */
const icons = {
  // Calls
  phone: 'phone',
  'phone-off': 'phone',
  'phone-in': 'phone-incoming',
  'phone-out': 'phone-outgoing',
  'phone-missed': 'phone-missed',
  forward: 'phone-forwarded',
  redirect: 'corner-up-right',
  pickup: 'hand-grab',
  hold: 'pause',
  resume: 'play',
  merge: 'merge',
  conference: 'users-round',
  record: 'circle-dot',
  transcribe: 'captions',
  keypad: 'grip',
  voicemail: 'voicemail',
  fax: 'printer',
  attention: 'hand',
  callback: 'hourglass',

  // Sound, picture and devices
  mic: 'mic',
  'mic-off': 'mic-off',
  speaker: 'volume-2',
  stop: 'circle-stop',
  'speaker-off': 'volume-x',
  video: 'video',
  screen: 'screen-share',
  headset: 'headset',
  deskphone: 'phone-call',
  mobile: 'smartphone',
  laptop: 'laptop',
  device: 'router',
  sound: 'music',

  // Messages and files
  chat: 'message-circle',
  reply: 'reply',
  'pass-on': 'forward',
  emoji: 'smile',
  attach: 'paperclip',
  send: 'send-horizontal',
  mail: 'mail',
  file: 'file-text',
  download: 'download',
  poll: 'chart-bar-big',
  task: 'circle-check',
  note: 'notebook-pen',
  room: 'hash',
  inbox: 'inbox',
  link: 'external-link',
  copy: 'copy',
  print: 'printer',

  // People and the company
  person: 'user-round',
  persons: 'users-round',
  company: 'building-complex',
  tenant: 'building',
  team: 'network',
  role: 'shield-check',
  book: 'book-user',
  profile: 'sliders-horizontal',
  location: 'map-pin',
  division: 'folder-tree',
  group: 'boxes',
  contacts: 'contact-round',
  bank: 'landmark',
  campaign: 'megaphone',
  billing: 'receipt-text',
  category: 'tags',
  route: 'route',
  dialplan: 'git-branch',
  numbers: 'clipboard-list',
  queue: 'list-end',
  'conference-room': 'door-open',
  list: 'list-ordered',
  chapters: 'table-of-contents',
  changes: 'scroll-text',

  // Actions
  search: 'search',
  filter: 'list-filter',
  sort: 'chevrons-up-down',
  plus: 'plus',
  edit: 'pencil',
  delete: 'trash',
  check: 'check',
  'check-all': 'check-check',
  close: 'x',
  more: 'ellipsis',
  menu: 'menu',
  settings: 'settings',
  help: 'circle-question-mark',
  logout: 'log-out',
  eye: 'eye',
  'eye-off': 'eye-off',
  key: 'key-round',
  lock: 'lock',
  qr: 'qr-code',
  pin: 'pin',
  unpin: 'pin-off',

  // Ways
  back: 'arrow-left',
  undo: 'undo-2',
  next: 'arrow-right',
  up: 'arrow-up',
  down: 'arrow-down',
  'chevron-down': 'chevron-down',
  'chevron-right': 'chevron-right',
  'chevron-left': 'chevron-left',
  cut: 'scissors',
  paste: 'clipboard-paste',
  first: 'chevron-first',
  last: 'chevron-last',

  // States
  info: 'info',
  warning: 'triangle-exclamation-point',
  error: 'circle-exclamation-point',
  success: 'circle-check',
  bell: 'bell',
  'bell-off': 'bell-off',
  star: 'star',
  clock: 'clock',
  calendar: 'calendar',
  cloud: 'cloud',
  offline: 'wifi-off',

  // Window and places
  home: 'house',
  globe: 'globe',
  palette: 'palette',
  hotkey: 'keyboard',
  chart: 'chart-column',
  gauge: 'gauge',
  layout: 'layout-grid',
  'side-panel': 'panel-right',
  expand: 'maximize',
  'win-min': 'minus',
  'win-max': 'square',
};

const filled = new Set(['resume']);

function rule([name, drawing]: [string, string]): string {
  const { body } = (lucide.icons as Record<string, { body: string }>)[drawing] ?? {};
  if (!body) throw new Error(`There is no drawing "${drawing}" for icon "${name}".`);
  const lines = body
    .replaceAll('currentColor', '#000')
    .replaceAll('stroke-width="2"', 'stroke-width="1.75"')
    .replaceAll('fill="none"', filled.has(name) ? 'fill="#000"' : 'fill="none"');
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24">${lines}</svg>`;
  const url = svg.replaceAll('"', "'").replaceAll('#', '%23').replaceAll('<', '%3C').replaceAll('>', '%3E');
  return `.icon-${name}{--i:url("data:image/svg+xml,${url}")}\n`;
}

const head =
  '/* Written by tools/icons.ts from the Lucide icons (ISC licence). Use: <i class="icon icon-phone"></i> */\n';
writeFileSync(
  new URL('../src/ui/widgets/styles/icons.css', import.meta.url),
  head + Object.entries(icons).map(rule).join(''),
);
