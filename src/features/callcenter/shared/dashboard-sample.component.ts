/*
 * Renders a single dashboard box on invented data, without asking a server. The component provides
 * its own dashboard state, presence and call services, so the box inside it gets the sample under
 * the usual tokens. Its type input goes through an effect into a signal of the sample, from which
 * the item and the configs are computed. The presence and call factories fetch that same sample,
 * so names and times agree wherever they show.
 */
import { Component, computed, effect, Injectable, inject, input, signal } from '@angular/core';
import { of } from 'rxjs';
import { type Call, createCall, createParty, noActions } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { AvatarInfoService } from '#features/people/contract/avatar-info';
import { PresenceService } from '#features/people/contract/presence';
import { TranslateService } from '#foundation/contract/texts';
import { DashboardState } from '../dashboard/dashboard-state';
import { CcItemComponent } from '../dashboard/item.component';
import { emptyConfig } from '../model/dashboard-config';
import { type CcItemType, itemFromJson } from '../model/items';
import { viewOf } from '../model/user-config';
import type { DashboardStats } from '../statistics/statistics-service';
import { samplePeople, sampleRoutes } from './sample-figures';

export type { CcItemType };

/** A call center that exists only in the handbook. */
@Injectable()
class SampleDashboard
  implements Pick<DashboardState, 'selectedConfig' | 'configs' | 'stats' | 'viewOf' | 'updateUserConfig'>
{
  /**
   * Has to stay above the fields that call say() while the object is built, as say() reads it.
   */
  private readonly texts = inject(TranslateService);
  /**
   * Taken once, so that all times of the sample count from the same moment.
   */
  private readonly now = Date.now();
  private readonly lines = ['service', 'orders'].map((name) => this.say(`app.callcenter.sample.${name}`));
  private readonly people = [
    'tour.person.female.name',
    'tour.person.extra.name',
    'tour.person.extra.name.2',
  ].map((key) => this.say(key));
  private readonly caller = this.say('tour.person.name');

  readonly type = signal<CcItemType>('Summary');
  /**
   * One JSON object serves every type, which is why it names the lines both singly and as lists.
   */
  readonly item = computed(() => {
    const lines = { routeId: 1, routeIds: [1, 2], selectedRouteIds: [1, 2] };
    return itemFromJson({ id: 1, type: this.type(), ...lines, box1: ['CallStatus'], box2: ['Agents'] })!;
  });
  readonly selectedConfig = computed(() => ({ ...emptyConfig(''), items: [this.item()] }));
  readonly configs = computed(() => [this.selectedConfig()]);
  /**
   * The key 1 in both maps is the id that item gives to its box.
   */
  readonly stats = signal<DashboardStats>({
    routes: new Map([[1, sampleRoutes(this.lines, this.now)]]),
    agents: new Map([[1, samplePeople(this.people, this.caller, this.now)]]),
    incomplete: false,
  });

  /**
   * Without a config, viewOf gives the view of a box that was never changed.
   */
  readonly viewOf: DashboardState['viewOf'] = (type, id) => viewOf(undefined, type, id) as never;
  updateUserConfig(): void {}

  /**
   * Ids start at 1 and the array at 0, so nameOf(2) gives the second line; an id beyond the list
   * gives an empty name.
   */
  nameOf(routeId: number): string {
    return this.lines[routeId - 1] ?? '';
  }

  calls(): readonly Call[] {
    const [first = '', second = ''] = this.people;
    // The 95 and 12 seconds are also in samplePeople and sampleRoutes; change them together, or
    // the boxes contradict each other.
    return [this.call(first, this.caller, 95_000), this.call('', second, 12_000)];
  }

  /**
   * An empty agent makes a call that is still connecting and has an open time of 0. The caller's
   * name is also the call's id, so no two calls may share a caller.
   */
  private call(agent: string, caller: string, msecs: number): Call {
    const since = this.now - msecs;
    return createCall({
      callId: caller,
      status: agent ? 'Open' : 'Connecting',
      caller: createParty({ displayName: caller, caller: true }),
      callee: createParty({ displayName: agent, routeId: 1 }),
      calls: [],
      callActionInfo: noActions,
      silenced: false,
      personalCallDirection: undefined,
      onThisDevice: false,
      serverTimeDelta: 0,
      closeTime: 0,
      startClientTime: since,
      openClientTime: agent ? since : 0,
    });
  }

  private say(key: string): string {
    return this.texts.getTranslation(key);
  }
}

/**
 * Works only in an injection context, and the cast holds only below the providers of this
 * component.
 */
const sample = () => inject(DashboardState) as unknown as SampleDashboard;

/** A box of the dashboard with people and calls that nobody has, for the handbook. */
@Component({
  selector: 'cc-dashboard-sample',
  imports: [CcItemComponent],
  providers: [
    { provide: DashboardState, useClass: SampleDashboard },
    { provide: AvatarInfoService, useValue: undefined },
    {
      provide: PresenceService,
      // The sample is fetched while the factory runs, because inject() would fail later, when
      // observeRoutePresence is called.
      useFactory: () => {
        const dashboard = sample();
        return { observeRoutePresence: (_: number, id: number) => of({ displayName: dashboard.nameOf(id) }) };
      },
    },
    {
      provide: CallControlService,
      useFactory: () => {
        const dashboard = sample();
        return { monitorCalls: () => of({ calls: dashboard.calls() }) };
      },
    },
  ],
  template: '<div class="board"><cc-item [item]="item()" /></div>',
  styles: ':host { display: block; width: 40rem; max-width: 100%; container-type: inline-size; }',
})
export class DashboardSampleComponent {
  readonly type = input.required<CcItemType>();

  private readonly dashboard = sample();
  protected readonly item = this.dashboard.item;

  constructor() {
    // A required input can't be read yet in the constructor. The effect runs once it is set and
    // again after each change; until then the sample shows 'Summary'.
    effect(() => this.dashboard.type.set(this.type()));
  }
}
