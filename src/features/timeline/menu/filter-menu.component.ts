import { Component, computed, effect, inject, type Signal, signal } from '@angular/core';
import { bindSetting, type SettingBinding } from '#features/settings/shared/binding';
import { SettingComponent } from '#features/settings/shared/setting.component';
import {
  SettingChoiceComponent,
  SettingSwitchComponent,
} from '#features/settings/shared/setting-controls.component';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { TranslatePipe } from '#ui/widgets/translate';
import { TimelineService } from '../contract/timeline';
import {
  availableQuickFilters,
  QUICK_FILTER_CHAT,
  TimelineQuickFilter,
  type TimelineQuickFilterType,
} from '../filter/quick-filter';
import { type CallConditions, TimelineFilter } from '../filter/timeline-filter';
import { usualCallsOf } from '../filter/usual-calls';
import {
  allWithWithoutOptions,
  callDirectionOptions,
  callStatusOptions,
  fixPersonalDirection,
  personalDirectionOptions,
  voipCallCallbackRequestOptions,
} from './call-condition-options';
import { CallPartiesComponent } from './call-parties.component';
import { ConditionLookupComponent } from './condition-lookup.component';
import { dayBefore, dayOf, dayText, endOfDay, withCentury } from './days';
import type { FilterMenuSettings } from './filter-menu';
import { injectJournalCategories } from './journal-categories';
import { NamedFiltersComponent } from './named-filters.component';

const idle = signal(false);

/** An empty field has no text, either, and nor has one whose day is just being typed anew. */
const isWhole = ({ validity }: HTMLInputElement, text: string) => (text ? !!dayOf(text) : !validity.badInput);

const icons: Partial<Record<TimelineQuickFilterType, string>> = {
  Call: 'icon-phone',
  VoiceBox: 'icon-voicemail',
  Fax: 'icon-fax',
  Chat: 'icon-chat',
  Document: 'icon-file',
  Task: 'icon-task',
};

/** What a timeline shows; each choice takes effect at once. */
@Component({
  selector: 'timeline-filter-menu',
  imports: [
    CallPartiesComponent,
    ConditionLookupComponent,
    NamedFiltersComponent,
    SettingChoiceComponent,
    SettingComponent,
    SettingSwitchComponent,
    TranslatePipe,
  ],
  templateUrl: './filter-menu.component.html',
  styles: `
    :host { display: block; padding: 0 var(--space-4) var(--space-3); }
    ui-setting > .input { width: 15rem; }
    .kinds { display: flex; flex-wrap: wrap; gap: var(--space-1); padding: var(--space-2) 0; }
  `,
})
export class TimelineFilterMenuComponent {
  private readonly app = inject<AppRef<FilterMenuSettings>>(AppRef);
  private readonly timelines = inject(TimelineService);
  private readonly rights = inject(RightsService);

  protected readonly type = computed(() => this.app.appSettings().timelineType);
  protected readonly filter = computed(() => TimelineQuickFilter.fromJson(this.app.appSettings().filter));
  protected readonly calls = computed(() => this.filter().callsFilter ?? new TimelineFilter());
  private readonly usualCalls = computed(() => usualCallsOf(this.filter(), this.rights));
  protected readonly changes = computed(() => this.calls().differencesFrom(this.usualCalls()));

  /** Nobody phones with a room. */
  protected readonly kinds = computed(() => {
    const kinds = this.type() === 'Room' ? QUICK_FILTER_CHAT : availableQuickFilters;
    return kinds.filter((kind) => kind !== 'TaskRecent');
  });
  protected readonly icons = icons;

  protected readonly personalDirectionOptions = computed(() =>
    personalDirectionOptions((right) => this.rights.hasRight(right), this.calls()),
  );
  protected readonly directions = callDirectionOptions;
  protected readonly statuses = callStatusOptions;
  protected readonly allWithWithoutOptions = allWithWithoutOptions;
  protected readonly voipCallCallbackRequestOptions = voipCallCallbackRequestOptions;

  protected readonly personalDirection = this.bind('personalDirection');
  protected readonly direction = this.bind('voipCallDirection');
  protected readonly status = this.bind('voipCallStatus');
  protected readonly recording = this.bind('withCallRecording');
  protected readonly callback = this.bind('callbackRequestStatus');
  protected readonly journal = this.bind('callJournalWith');
  protected readonly category = this.bind('callJournalReferenceCategory');
  protected readonly withoutReference = this.bind('callJournalWithoutReference');
  protected readonly hideAccepted = this.bind('hideAcceptedByOthers');
  private readonly categoriesOf = injectJournalCategories(computed(() => this.calls().companyId));
  protected readonly callJournalReferenceCategoryOptions = computed(() => {
    const names = this.categoriesOf() ?? [];
    const named = names.map((name) => ({ value: name, label: name }));
    return names.length ? [{ value: undefined, labelKey: 'generic.all' }, ...named] : [];
  });

  protected readonly ownCalls = this.binding(
    computed(() => this.filter().ownActive),
    (ownActive) => {
      this.setFilter(this.filter().with({ ownActive }));
      void this.timelines.ownTimelineOwnCallsActive.set(ownActive);
    },
  );
  /** Rooms that are opened later begin like this one. */
  protected readonly joinLeave = this.binding(
    computed(() => this.filter().showJoinLeaveMessages),
    (showJoinLeaveMessages) => {
      this.setFilter(this.filter().with({ showJoinLeaveMessages }));
      void this.timelines.groupTimelineShowJoinLeaveMessagesActive.set(showJoinLeaveMessages);
    },
  );
  protected readonly showTarget = bindSetting(this.timelines.alwaysShowTargetRouteInPersonalCallHistory);
  protected readonly from = computed(() => dayText(this.calls().startTimeStart));
  protected readonly to = computed(() => dayBefore(this.calls().startTimeEnd));

  constructor() {
    this.app.setTitle('generic.filters', undefined, 'icon-filter');
    this.app.setLayoutingPreferences({ sizes: [{ width: 500 }] });
    effect(() => {
      const { callJournalReferenceCategory: chosen } = this.calls();
      // Another company has others, and nobody could take back what the menu does not show.
      if (chosen && this.categoriesOf()?.includes(chosen) === false)
        this.setCalls({ callJournalReferenceCategory: undefined });
    });
  }

  protected toggleQuickFilter(kind: TimelineQuickFilterType): void {
    const kinds: readonly TimelineQuickFilterType[] = kind === 'Task' ? ['Task', 'TaskRecent'] : [kind];
    this.setFilter(this.filter().toggleQuickFilter(...kinds));
  }

  protected showAll(): void {
    this.setFilter(this.filter().activateAll());
  }

  protected setFrom(field: HTMLInputElement, text = field.value): void {
    if (text !== this.from() && isWhole(field, text)) this.setCalls({ startTimeStart: dayOf(text) });
  }

  protected setTo(field: HTMLInputElement, text = field.value): void {
    if (text !== this.to() && isWhole(field, text)) this.setCalls({ startTimeEnd: endOfDay(text) });
  }

  /** The field says again what applies, so nobody takes half a date for one. */
  protected leaveFrom(field: HTMLInputElement): void {
    this.setFrom(field, withCentury(field.value));
    field.value = this.from();
  }

  protected leaveTo(field: HTMLInputElement): void {
    this.setTo(field, withCentury(field.value));
    field.value = this.to();
  }

  protected setReference({ target }: Event): void {
    this.setCalls({ callJournalReference: (target as HTMLInputElement).value.trim() || undefined });
  }

  protected setCalls(conditions: CallConditions): void {
    this.setFilter(this.filter().with({ callsFilter: fixPersonalDirection(this.calls().with(conditions)) }));
  }

  private setFilter(filter: TimelineQuickFilter): void {
    this.app.appSettings.update((settings) => ({ ...settings, filter: filter.toJson() }));
  }

  private bind<K extends keyof CallConditions>(name: K) {
    const value = computed(() => this.calls()[name]);
    const changed = computed(() => this.changes().has(name));
    return { ...this.binding(value, (choice) => this.setCalls({ [name]: choice })), changed };
  }

  private binding<T>(value: Signal<T>, set: (value: T) => void): SettingBinding<T> {
    return { value, processing: idle, set: async (choice) => set(choice) };
  }
}
