import { computed, Injectable, Injector, inject, runInInjectionContext } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import type { EntityId } from '#api/messages/envelope';
import { EqualityHelper } from '#foundation/contract/equality';
import { EventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import type { EntityApp, EntityAppSettings, EntityScreen } from '../contract/entity-screen';
import type { ListDetailSettings, SettingsSignal } from '../contract/list-details';
import type { Words } from '../table/value-text';

/** The name of a list of these entities, unless it has one of its own. */
export const listTitleKey = (entityName: string): string =>
  `app.${entityName[0]?.toLowerCase()}${entityName.slice(1)}.list`;

/** What the parts of one opened screen share. */
@Injectable()
export class EntityScreenContext {
  readonly app: AppRef<EntityAppSettings> = inject(AppRef);
  readonly type = this.app.appType as EntityApp;
  // The layout creates the component once both of them have been loaded.
  readonly screen = this.type.screen as EntityScreen;

  readonly api = inject(ApiClientService);
  readonly words: Words = {
    texts: inject(TranslateService),
    displays: inject(EntityDisplayService, { optional: true }),
  };
  private readonly rights = inject(RightsService);
  readonly hasRight = this.rights.hasRight.bind(this.rights);

  /** Some entities can only be looked at. */
  readonly mayUpdate = !!(this.screen.details ?? this.screen).service.prototype.update;
  private readonly injector = inject(Injector);
  readonly isDeletable = (id: EntityId): boolean =>
    runInInjectionContext(this.injector, () => this.screen.deletable?.(id) ?? true);

  /** As the user has left it, over how it begins. */
  readonly filter = computed(() => ({ ...this.screen.filter, ...this.app.appSettings().filter }));
  /** The list begins anew with it. */
  setFilter(filter: object): void {
    if (EqualityHelper.equals(filter, this.filter())) return;
    this.app.appSettings.update((present) => ({
      ...present,
      filter,
      listDetailSettings: { ...present.listDetailSettings, currentPage: 1 },
    }));
  }

  readonly settings: SettingsSignal = Object.assign(
    computed(() => this.app.appSettings().listDetailSettings),
    {
      update: (change: (present: ListDetailSettings) => ListDetailSettings) =>
        this.app.appSettings.update((settings) => ({
          ...settings,
          listDetailSettings: change(settings.listDetailSettings),
        })),
    },
  );

  /** A list to choose from, for a field that gets what was chosen. */
  readonly isLookup = this.settings().listDetailMode === 'Lookup';
  readonly onChoose = new EventDispatcher<readonly EntityId[]>();
  /** Neither a choice for a field nor a part of a form. */
  readonly standsAlone = !(this.isLookup || this.app.inlineApp);
}
