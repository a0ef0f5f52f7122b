import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  effect,
  Injector,
  inject,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { ArrayHelper } from '#foundation/arrays';
import { EventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { recordDraftOf } from '#ui/frame/shared/draft';
import { openDropdown } from '#ui/frame/shared/dropdown';
import { injectRequest } from '#ui/frame/shared/request';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import type { CallCenterConfigurationAppSettings } from '../contract/apps';
import { CcConfigService } from '../contract/configs';
import { type CcDashboardConfig, emptyConfig, isValidConfig } from '../model/dashboard-config';
import { type CcConfigItem, createItem, itemTypes } from '../model/items';
import { routesOfItem } from '../model/routes-of';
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
  protected readonly pending = inject(PendingInput);
  private readonly store = inject(CcConfigService);
  private readonly texts = inject(TranslateService);
  private readonly injector = inject(Injector);
  private readonly keyboard = inject(WindowKeyboard);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  private readonly id = signal(this.app.appSettings().configId ?? 0);
  private readonly configs = dataEventToSignal(this.store.configs);
  private readonly found = computed(() => this.configs()?.find(({ id }) => id === this.id()));
  /** As the server has it; one that is new, or that somebody has deleted, as it was last. */
  protected readonly original = linkedSignal<CcDashboardConfig | undefined, CcDashboardConfig>({
    source: this.found,
    computation: (found, before) => found ?? before?.value ?? emptyConfig(''),
  });
  protected readonly isDeleted = computed(() => this.id() > 0 && !!this.configs() && !this.found());
  protected readonly draft = recordDraftOf(this.original);
  protected readonly config = this.draft.current;
  /** What others see is for administrators to decide. */
  protected readonly changeGlobalAllowed = inject(RightsService).hasRight('Administrator');
  protected readonly request = injectRequest();
  protected readonly routesOfItem = routesOfItem;
  protected readonly askDelete = signal(false);

  protected readonly valid = computed(() => isValidConfig(this.config()));
  /** What is missing may be on its way. */
  protected readonly maySave = computed(
    () => (this.valid() || this.pending.waits()) && !this.request.running(),
  );
  /** What is stored may still be of use to the version that wrote it, so only a copy can be saved. */
  protected readonly unreadable = computed(() => !this.config().stored);
  /** A copy needs a name of its own, or nobody could tell the two apart. */
  protected readonly canCopy = computed(
    () => this.isDeleted() || (this.id() > 0 && this.config().name.trim() !== this.original().name.trim()),
  );

  constructor() {
    const title = this.original().id ? 'app.callcenter.config.title' : 'app.callcenter.config.new';
    this.app.setTitle(title, undefined, 'icon-edit');
    this.app.setLayoutingPreferences({ sizes: [{ width: 720 }], preferPopupPlacement: ['Centered'] });
    effect(() => {
      const differs = this.draft.modified();
      untracked(() => this.app.closeProhibited.set(differs));
    });
  }

  protected replace(at: number, ...items: readonly CcConfigItem[]): void {
    this.draft.change({ items: this.config().items.toSpliced(at, 1, ...items) });
  }

  protected move(at: number, by: -1 | 1): void {
    this.draft.change({ items: ArrayHelper.move([...this.config().items], at, by) });
  }

  protected async add(anchor: HTMLElement): Promise<void> {
    const chosen = await openDropdown(this.app, anchor, {
      name: this.texts.getTranslation('app.callcenter.config.add'),
      options: itemTypes.map((value) => ({ value, labelKey: `app.callcenter.config.item.${value}` })),
    });
    if (!chosen?.value) return;
    this.keyboard.waitFor();
    this.draft.change({ items: [...this.config().items, createItem(chosen.value)] });
    // Whoever adds a box goes on with its first field.
    const goOn = () => {
      const box = this.element.querySelector('section:last-of-type');
      box?.querySelector<HTMLElement>('input, select')?.focus();
      box?.scrollIntoView({ block: 'start' });
    };
    afterNextRender(goOn, { injector: this.injector });
  }

  protected async triggerSave(asNew: boolean): Promise<void> {
    if (!(await this.pending.settled()) || !this.valid() || (this.unreadable() && !asNew)) return;
    this.draft.change({ name: this.config().name.trim() });
    const sent = this.config();
    const wanted = asNew ? { ...sent, id: 0, stored: sent.stored ?? {} } : sent;
    await this.request.run(async () => {
      this.id.set(await this.store.saveConfig(wanted));
      this.draft.drop(sent);
      this.saved.trigger(this.id());
    }, 'generic.save.fail');
  }

  protected async delete(): Promise<void> {
    const isDone = await this.request.run(
      () => this.store.deleteConfig(this.id()),
      'app.callcenter.config.deleteFailed',
    );
    if (!isDone) return;
    this.saved.trigger(undefined);
    this.close();
  }

  protected close(): void {
    this.app.closeProhibited.set(false);
    this.app.close();
  }
}
