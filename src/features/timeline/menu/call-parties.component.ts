import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import type { VoipCallFilterDirectionType } from '#api/messages/call-history';
import type { UserRight } from '#api/messages/roles';
import { SettingNameComponent } from '#features/settings/shared/setting.component';
import { AccessCheckerService, type ServerFeature } from '#ui/frame/contract/access-checker';
import { RightsService } from '#ui/frame/contract/rights';
import { TranslatePipe } from '#ui/widgets/translate';
import type { CallConditions, TimelineFilter } from '../filter/timeline-filter';
import { ConditionLookupComponent } from './condition-lookup.component';
import type { LookupKind } from './condition-sources';

type Single = 'companyId' | 'personId' | 'agentId' | 'deviceId' | 'routesLocationId';
type Several = 'resolvedContactIds' | 'groupIds' | 'routeIds' | 'redirectedByRouteIds';
type Side = 'groupsIn' | 'deviceIn' | 'routesIn';

interface Party {
  readonly field: Single | Several;
  readonly kind: LookupKind;
  /** The key of a text. */
  readonly label: string;
  readonly right?: UserRight;
  /** Not every server can tell. */
  readonly feature?: ServerFeature;
  /** On which side of the call. */
  readonly side?: Side;
  /** Asked for by few. */
  readonly rare?: boolean;
}

const parties: readonly Party[] = [
  { field: 'companyId', kind: 'Company', label: 'generic.company', right: 'ReadTenantVoipCalls', rare: true },
  { field: 'personId', kind: 'Person', label: 'generic.person', right: 'ReadCompanyVoipCalls' },
  {
    field: 'agentId',
    kind: 'Person',
    label: 'timeline.menu.agent',
    right: 'ReadCompanyVoipCalls',
    rare: true,
  },
  {
    field: 'resolvedContactIds',
    kind: 'Contact',
    label: 'timeline.menu.contact',
    feature: 'CallHistoryResolvedContactIds',
    rare: true,
  },
  { field: 'groupIds', kind: 'Group', label: 'generic.group', right: 'ReadOwnGroups', side: 'groupsIn' },
  { field: 'routeIds', kind: 'Route', label: 'timeline.menu.route', side: 'routesIn' },
  { field: 'redirectedByRouteIds', kind: 'Route', label: 'timeline.menu.redirectedBy', rare: true },
  { field: 'routesLocationId', kind: 'Location', label: 'generic.location', rare: true },
  { field: 'deviceId', kind: 'Device', label: 'timeline.menu.device', side: 'deviceIn' },
];

const voipCallFilterDirectionTypeOptions: readonly VoipCallFilterDirectionType[] = [
  'All',
  'Source',
  'InitialTarget',
  'Target',
  'LastTarget',
];

const isSeveral = (field: Party['field']): field is Several => field.endsWith('Ids');

/** Who and what took part in the calls that are looked for. */
@Component({
  selector: 'call-parties',
  imports: [ConditionLookupComponent, NgTemplateOutlet, SettingNameComponent, TranslatePipe],
  template: `
    @for (party of usual(); track party.field) {
      <ng-container [ngTemplateOutlet]="row" [ngTemplateOutletContext]="{ $implicit: party }" />
    }
    <details>
      <summary>{{ 'timeline.menu.moreParties' | translate }}</summary>
      @for (party of rare(); track party.field) {
        <ng-container [ngTemplateOutlet]="row" [ngTemplateOutletContext]="{ $implicit: party }" />
      }
    </details>
    <ng-template #row let-party>
      @for (id of fieldsOf(party); track $index) {
        <condition-lookup
          [label]="party.label"
          [placeholder]="$first ? 'generic.all' : 'timeline.menu.another'"
          [changed]="$first && changes().has(party.field)"
          [kind]="party.kind"
          [chosenId]="id"
          [companyId]="calls().companyId"
          (chosen)="choose(party, $index, $event)"
        />
      }
      @if (party.side && has(party)) {
        <label class="setting">
          <setting-name class="muted" label="timeline.menu.side" [changed]="changes().has(party.side)" />
          <span class="select">
            <select #chosen class="input" (change)="setSide(party.side, chosen.value)">
              @for (one of sides; track one) {
                <option [value]="one" [selected]="isSide(party, one)">{{ 'timeline.menu.side.' + one | translate }}</option>
              }
            </select>
            <i class="icon icon-chevron-down" aria-hidden="true"></i>
          </span>
        </label>
      }
    </ng-template>
  `,
  styles: '.select { width: 15rem; } summary { padding: var(--space-2) 0; cursor: pointer; }',
})
export class CallPartiesComponent {
  readonly calls = input.required<TimelineFilter>();
  /** The conditions that the user has changed. */
  readonly changes = input.required<ReadonlySet<keyof CallConditions>>();
  readonly changed = output<CallConditions>();

  private readonly rights = inject(RightsService);
  private readonly features = inject(AccessCheckerService);
  private readonly allowed = parties.filter(
    ({ right, feature }) =>
      (!right || this.rights.hasRight(right)) && (!feature || this.features.isEnabled(feature)),
  );
  /** A condition that holds is never out of sight. */
  protected readonly usual = computed(() => this.allowed.filter((party) => !party.rare || this.has(party)));
  protected readonly rare = computed(() => this.allowed.filter((party) => party.rare && !this.has(party)));
  protected readonly sides = voipCallFilterDirectionTypeOptions;
  private readonly ids = computed(() => {
    const calls = this.calls();
    return new Map(parties.map(({ field }) => [field, [calls[field] ?? []].flat()]));
  });

  protected has({ field }: Party): boolean {
    return !!this.ids().get(field)?.length;
  }

  /** Where several may be looked for, there is always room for another one. */
  protected fieldsOf(party: Party): readonly (number | undefined)[] {
    const ids = this.ids().get(party.field) ?? [];
    return isSeveral(party.field) || !ids.length ? [...ids, undefined] : ids;
  }

  protected choose({ field, side }: Party, index: number, id: number | undefined): void {
    const ids = new Set((this.ids().get(field) ?? []).toSpliced(index, 1, ...(id ? [id] : [])));
    // Nobody asks on which side nobody was.
    const reset = side && !ids.size ? { [side]: 'All' } : {};
    this.changed.emit({ [field]: isSeveral(field) && ids.size ? [...ids] : id, ...reset });
  }

  protected isSide = ({ side }: Party, one: VoipCallFilterDirectionType) =>
    !!side && this.calls()[side] === one;

  protected setSide(side: Side, value: string): void {
    this.changed.emit({ [side]: value });
  }
}
