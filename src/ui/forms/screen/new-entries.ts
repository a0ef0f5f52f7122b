import { computed, effect, Injectable, inject, signal, untracked } from '@angular/core';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import type { AppRef } from '#ui/frame/contract/layout';
import { flattenEntries, NavigationService } from '#ui/frame/contract/navigation';
import { openDropdown } from '#ui/frame/shared/dropdown';
import type { CreateVariant, EntityAppSettings } from '../contract/entity-screen';
import { ListDetailSettings } from '../contract/list-details';
import { ListController } from '../data/list-controller';
import { whenNamed } from '../shared/when-named';
import { ListForm } from './list-form';
import { EntityScreenContext } from './screen-context';

/** What may be added to a list, of which kind, and where. */
@Injectable()
export class NewEntries {
  private readonly context = inject(EntityScreenContext);
  private readonly app = this.context.app;
  private readonly screen = this.context.screen;
  private readonly form = inject(ListForm);
  private readonly controller = inject(ListController);
  private readonly keyboard = inject(WindowKeyboard);
  private readonly navigation = inject(NavigationService, { optional: true });

  /** The classes of which the user may make one. */
  readonly classNames = computed(() => {
    const allowed = (this.context.mayUpdate && this.controller.result()?.security.createEntityNames) || [];
    const { createEntityName: only } = this.context.settings();
    const names = only ? [only] : (this.screen.createNames ?? [this.screen.entityName]);
    return names.filter((name) => allowed.includes(name));
  });
  /** Where new ones are made that this part of a form only shows. */
  readonly wholeList = computed(() => {
    const isMadeElsewhere = this.app.appSettings().hideCreate && this.classNames().length > 0;
    const entries = isMadeElsewhere ? flattenEntries(this.navigation?.tree() ?? []) : [];
    return entries.find(({ entry }) => entry.app?.type === this.context.type)?.entry;
  });
  /** By the button in the title. */
  readonly isOffered = computed(
    () =>
      (!!this.screen.createWith || this.classNames().length > 0) &&
      !this.context.isLookup &&
      !this.app.appSettings().hideCreate,
  );
  /** A list to choose from has its button below what was found. */
  readonly isOfferedBelow = computed(() => this.context.isLookup && this.classNames().length > 0);
  /** The form of an entity that is to be chosen as soon as it exists. */
  private readonly made = signal<AppRef<EntityAppSettings> | undefined>(undefined);

  constructor() {
    effect((onCleanup) => {
      const { formMode, selectedIds: [id] = [] } = this.made()?.appSettings().listDetailSettings ?? {};
      const { displays } = this.context.words;
      if (formMode !== 'View' || id === undefined || !displays) return;
      const named = whenNamed(displays, this.screen.entityName, id);
      const waiting = named.subscribe(() => untracked(() => this.context.onChoose.trigger([id])));
      onCleanup(() => waiting.unsubscribe());
    });
  }

  showWholeList(): void {
    const entry = this.wholeList();
    if (entry) void this.navigation?.openEntry(entry);
  }

  async create(): Promise<void> {
    const { createWith } = this.screen;
    if (createWith) {
      await this.app.openAssociateApp('Center', 'create', createWith);
      return;
    }
    const kind = await this.chooseKind(this.kinds(), document.activeElement as HTMLElement);
    if (!kind) return;
    // What is typed while the last one is still being saved is for the next.
    this.keyboard.waitFor(this.form.answered());
    const selection = { selectedIds: [], selectMode: 'Create', createEntityName: kind.className } as const;
    await this.form.open(selection, kind.filter);
  }

  /** What a field needs may not be there yet; once it is saved, the field has it. */
  async createToChoose(anchor: HTMLElement): Promise<void> {
    const kind = await this.chooseKind(this.kinds([]), anchor);
    if (!kind) return;
    const listDetailSettings = ListDetailSettings.create(kind.className);
    const createName = this.app.searchTerm().trim();
    const settings = { listDetailSettings, filter: this.context.filter(), createName };
    const form = await this.app.openAssociatePopup(undefined, 'create', this.context.type, settings);
    if (form) this.made.set(form as AppRef<EntityAppSettings>);
  }

  private kinds(variants = this.screen.createVariants ?? []): readonly CreateVariant[] {
    return this.classNames().flatMap((className) => [
      { className, labelKey: `entity.${className}`, filter: {} },
      ...variants.filter((variant) => variant.className === className),
    ]);
  }

  private async chooseKind(
    kinds: readonly CreateVariant[],
    anchor: HTMLElement,
  ): Promise<CreateVariant | undefined> {
    if (kinds.length < 2) return kinds[0];
    const { texts } = this.context.words;
    const options = kinds.map((value) => ({ value, labelKey: value.labelKey }));
    const name = texts.getTranslation('generic.new');
    const choice = await openDropdown(this.app, anchor, { name, options });
    return choice?.value;
  }
}
