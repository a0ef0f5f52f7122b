import { computed, Injectable, signal } from '@angular/core';
import { toggled } from '#foundation/contract/helpers';
import { getLogger } from '#foundation/contract/logging';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';

interface Choices {
  /** Ids of entries, as all below. */
  readonly pinned: readonly string[];
  readonly closed: readonly string[];
  /** How often each entry was chosen. */
  readonly uses: Readonly<Record<string, number>>;
}

const info: StoredSettingInfo<Choices> = {
  key: 'navigation.menu',
  storeLocation: 'Server',
  defaultValue: { pinned: [], closed: [], uses: {} },
};

const log = getLogger('MenuChoices');

const mostClickedCount = 5;
/** What was opened once or twice is no habit. */
const habit = 3;

/** What the menu has learned from its user. */
@Injectable()
export class MenuChoices {
  private readonly setting = injectSetting(info);
  private readonly choices = signal(info.defaultValue);
  /** Changes that the server has not answered yet. */
  private pending = 0;

  readonly pinned = computed(() => this.choices().pinned);
  readonly closed = computed(() => new Set(this.choices().closed));
  /** The most used one first. */
  readonly mostClicked = computed(() =>
    Object.entries(this.choices().uses)
      .filter(([, count]) => count >= habit)
      .toSorted(([, a], [, b]) => b - a)
      .slice(0, mostClickedCount)
      .map(([id]) => id),
  );

  constructor() {
    this.setting.on(() => this.follow());
  }

  togglePin(id: string): void {
    void this.change(({ pinned }) => ({ pinned: toggled(pinned, id) }));
  }

  toggleClosed(id: string): void {
    void this.change(({ closed }) => ({ closed: toggled(closed, id) }));
  }

  countUse(id: string): void {
    void this.change(({ uses }) => ({ uses: { ...uses, [id]: (uses[id] ?? 0) + 1 } }));
  }

  forgetUses(id: string): void {
    void this.change(({ uses: { [id]: _, ...uses } }) => ({ uses }));
  }

  /** Shows at once, whatever the server takes to keep it. */
  private async change(changed: (choices: Choices) => Partial<Choices>): Promise<void> {
    const apply = (choices: Choices) => ({ ...choices, ...changed(choices) });
    this.choices.update(apply);
    this.pending++;
    await this.setting.update(apply).catch((error) => log.reason('Keep the choices of the menu', error)());
    this.pending--;
    this.follow();
  }

  private follow(): void {
    if (!this.pending) this.choices.set(this.setting.value);
  }
}
