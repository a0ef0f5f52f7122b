import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { WindowHotkey, WindowManagementService } from '#host/contract/windows';
import { acceleratorOf, isSameHotkey, matchesHotkey, parseHotkey } from '#ui/frame/contract/hotkey-text';
import {
  type GlobalHotkeys,
  type Hotkey,
  type HotkeyOptions,
  HotkeyService,
} from '#ui/frame/contract/hotkeys';
import type {
  SettingsStoreService,
  StoredSetting,
  StoredSettingInfo,
} from '#ui/frame/contract/settings-store';

/** One press must not run two actions, such as answering a call and then hanging up. */
const graceMs = 500;

/** What the keyboard of this device really sends for a hotkey, as the host must be told. */
const pressesInfo: StoredSettingInfo<Readonly<Record<string, WindowHotkey>>> = {
  key: 'hotkeys.keyEvents',
  storeLocation: 'Local',
  defaultValue: {},
};

const log = getLogger('HotkeyService');

const isInReach = ({ inQuestions }: Registered) =>
  inQuestions || !document.querySelector('[role=alertdialog]');

interface Registered extends Hotkey {
  readonly id: string;
  readonly run: () => void;
  readonly passOn: boolean;
  readonly global: boolean;
  readonly inQuestions: boolean;
}

export interface HotkeySurroundings {
  readonly clock: Clock;
  readonly store: SettingsStoreService;
  readonly windows?: WindowManagementService;
  readonly global?: GlobalHotkeys;
}

export class HotkeyServiceImpl extends HotkeyService {
  private readonly presses: StoredSetting<Readonly<Record<string, WindowHotkey>>>;
  private readonly hotkeys = new Set<Registered>();
  private readonly listening = new AbortController();
  private readonly removers: readonly Remover[];
  private paused = false;
  private readonly lastRuns = new Map<string, number>();

  constructor(private readonly around: HotkeySurroundings) {
    super();
    this.presses = around.store.dataEvent(pressesInfo);
    // Before any text field sees the key.
    const options = { capture: true, signal: this.listening.signal };
    addEventListener('keydown', (event) => this.press(event), options);
    this.removers = [
      this.presses.on(() => {
        for (const hotkey of this.hotkeys) this.tellHost(hotkey);
      }),
      around.windows?.onHotkey.on(({ hotkey }) =>
        this.runAll((known) => known.id === hotkey && isInReach(known)),
      ) ?? (() => {}),
      around.global?.onPressed.on((accelerator) =>
        this.runAll((hotkey) => acceleratorOf(hotkey) === accelerator),
      ) ?? (() => {}),
    ];
  }

  destroy(): void {
    this.listening.abort();
    for (const { id } of this.hotkeys) void this.around.windows?.unregisterHotkey(id);
    this.presses.destroy();
    for (const remove of this.removers) remove();
  }

  register(text: string, action: () => void, options: HotkeyOptions = {}): Remover {
    const keys = parseHotkey(text);
    if (!keys) return () => {};
    const { global = false, inQuestions = global, passOn = false, ignoreGraceTime = false } = options;
    const id = JSON.stringify({ keys: keys.keys, modifiers: keys.modifiers });
    const run = () => this.run(id, action, ignoreGraceTime);
    const hotkey = { ...keys, id, passOn, global, inQuestions, run };
    this.hotkeys.add(hotkey);
    this.tellHost(hotkey);
    if (global) this.changeGlobal('register', keys);
    return () => {
      if (!this.hotkeys.delete(hotkey)) return;
      const others = [...this.hotkeys].filter((other) => other.id === id);
      if (!others.length) void this.around.windows?.unregisterHotkey(id);
      if (global && !others.some((other) => other.global)) this.changeGlobal('unregister', keys);
    };
  }

  isRegistered(hotkey: Hotkey): boolean {
    return [...this.hotkeys].some((known) => isSameHotkey(known, hotkey));
  }

  pause(): Remover {
    this.paused = true;
    return () => {
      this.paused = false;
    };
  }

  private press(event: KeyboardEvent): void {
    if (this.paused) return;
    for (const hotkey of [...this.hotkeys].filter((known) => matchesHotkey(known, event))) {
      if (!hotkey.passOn) {
        event.stopImmediatePropagation();
        event.preventDefault();
        this.remember(hotkey, event);
      }
      if (isInReach(hotkey)) hotkey.run();
    }
  }

  private runAll(isMeant: (hotkey: Registered) => boolean): void {
    if (this.paused) return;
    for (const hotkey of [...this.hotkeys].filter(isMeant)) hotkey.run();
  }

  private run(id: string, action: () => void, ignoreGraceTime: boolean): void {
    const now = this.around.clock.now();
    if (!ignoreGraceTime && now - (this.lastRuns.get(id) ?? 0) < graceMs) {
      log.i(`Not executing hotkey ${id}, because grace time has not yet passed.`)();
      return;
    }
    this.lastRuns.set(id, now);
    try {
      action();
    } catch (error) {
      log.reason(`Hotkey ${id}`, error)();
    }
  }

  /** From the next time on, the host catches it before the page, wherever the keyboard is. */
  private remember({ id }: Registered, event: KeyboardEvent): void {
    if (!this.around.windows) return;
    const { key, altKey, ctrlKey, metaKey, shiftKey } = event;
    const press = { key, altKey, ctrlKey, metaKey, shiftKey };
    if (EqualityHelper.equals(this.presses.value[id], press)) return;
    const stored = this.presses.update((presses) => ({ ...presses, [id]: press }));
    stored.catch((error) => log.reason(`Remember hotkey ${id}`, error)());
  }

  private tellHost({ id }: Registered): void {
    const press = this.presses.value[id];
    const told = press && this.around.windows?.registerHotkey(id, press);
    told?.catch((error) => log.reason(`Register hotkey ${id} with the host`, error)());
  }

  private changeGlobal(change: 'register' | 'unregister', hotkey: Hotkey): void {
    const accelerator = acceleratorOf(hotkey);
    const { global } = this.around;
    if (!global) log.w(`${accelerator} works only while this window has the keyboard`)();
    global?.[change](accelerator).catch((error) => log.reason(`${change} ${accelerator}`, error)());
  }
}
