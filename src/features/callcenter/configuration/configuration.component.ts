import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  effect,
  Injector,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { ArrayHelper } from '#foundation/arrays';
import { EventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { openDropdown } from '#ui/frame/shared/dropdown';
import { TranslatePipe } from '#ui/widgets/translate';
import type { CallCenterConfigurationAppSettings } from '../contract/apps';
import { CcConfigService } from '../contract/configs';
import { type CcDashboardConfig, emptyConfig, isValidConfig } from '../model/dashboard-config';
import { type CcConfigItem, createItem, itemTypes } from '../model/items';
import { ChooseComponent } from './choose.component';
import { ItemEditorComponent } from './item-editor.component';
import { ServiceRuleComponent } from './service-rule.component';

/** Puts a dashboard together. Nobody sees a change before it is saved. */
@Component({
  selector: 'cc-configuration',
  imports: [ChooseComponent, ItemEditorComponent, ServiceRuleComponent, TranslatePipe],
  templateUrl: './configuration.component.html',
  styleUrl: './configuration.component.css',
})
export class CallCenterConfigurationComponent {
  /** The id of the dashboard that was saved, or nothing after it was deleted. */
  readonly saved = new EventDispatcher<number | undefined>();

  private readonly app = inject(AppRef) as AppRef<CallCenterConfigurationAppSettings>;
  private readonly store = inject(CcConfigService);
  private readonly notifications = inject(NotificationService);
  private readonly texts = inject(TranslateService);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly original = signal(this.load());
  protected readonly config = signal(this.original());
  /** What others see is for administrators to decide. */
  protected readonly changeGlobalAllowed = inject(RightsService).hasRight('Administrator');
  protected readonly saving = signal(false);
  protected readonly askDelete = signal(false);

  protected readonly differs = computed(
    () => JSON.stringify(this.config()) !== JSON.stringify(this.original()),
  );
  protected readonly valid = computed(() => isValidConfig(this.config()));
  /** What is stored may still be of use to the version that wrote it, so only a copy can be saved. */
  protected readonly unreadable = computed(() => !this.config().stored);
  /** A copy needs a name of its own, or nobody could tell the two apart. */
  protected readonly canCopy = computed(
    () => !!this.original().id && this.config().name.trim() !== this.original().name.trim(),
  );

  constructor() {
    const title = this.original().id ? 'app.callcenter.config.title' : 'app.callcenter.config.new';
    this.app.setTitle(title, undefined, 'icon-edit');
    this.app.setLayoutingPreferences({ sizes: [{ width: 720 }], preferPopupPlacement: ['Centered'] });
    // Each box takes much room.
    const count = computed(() => this.config().items.length);
    effect(() => count() && untracked(() => this.app.recalcPopupSize()));
    effect(() => {
      const differs = this.differs();
      untracked(() => this.app.closeProhibited.set(differs));
    });
  }

  protected change(changes: Partial<CcDashboardConfig>): void {
    this.config.update((config) => ({ ...config, ...changes }));
  }

  protected replace(at: number, ...items: readonly CcConfigItem[]): void {
    this.change({ items: this.config().items.toSpliced(at, 1, ...items) });
  }

  protected move(at: number, by: -1 | 1): void {
    this.change({ items: ArrayHelper.move([...this.config().items], at, by) });
  }

  protected async add(anchor: HTMLElement): Promise<void> {
    const chosen = await openDropdown(this.app, anchor, {
      name: this.texts.getTranslation('app.callcenter.config.add'),
      options: itemTypes.map((value) => ({ value, labelKey: `app.callcenter.config.item.${value}` })),
    });
    if (!chosen?.value) return;
    this.change({ items: [...this.config().items, createItem(chosen.value)] });
    // Whoever adds a box goes on with its first field.
    const focus = () =>
      this.element.querySelector<HTMLElement>('section:last-of-type :is(input, select)')?.focus();
    afterNextRender(focus, { injector: this.injector });
  }

  protected async triggerSave(asNew: boolean): Promise<void> {
    if (this.saving() || !this.valid() || (this.unreadable() && !asNew)) return;
    this.saving.set(true);
    const sent = this.config();
    const wanted = { ...sent, name: sent.name.trim(), ...(asNew && { id: 0, stored: sent.stored ?? {} }) };
    try {
      const id = await this.store.saveConfig(wanted);
      this.original.set({ ...wanted, id });
      // Somebody may have gone on writing meanwhile.
      const { name, stored } = wanted;
      this.config.update((now) => ({ ...now, id, stored, name: now.name === sent.name ? name : now.name }));
      this.saved.trigger(id);
    } catch (error) {
      this.notifications.publishError(error, { key: 'generic.save.fail' });
    } finally {
      this.saving.set(false);
    }
  }

  protected async delete(): Promise<void> {
    this.saving.set(true);
    try {
      await this.store.deleteConfig(this.original().id);
      this.saved.trigger(undefined);
      this.close();
    } catch (error) {
      this.notifications.publishError(error, { key: 'app.callcenter.config.deleteFailed' });
    } finally {
      this.saving.set(false);
    }
  }

  protected close(): void {
    this.app.closeProhibited.set(false);
    this.app.close();
  }

  private load(): CcDashboardConfig {
    const { configId } = this.app.appSettings();
    return this.store.configs.value?.find(({ id }) => id === configId) ?? emptyConfig('');
  }
}
