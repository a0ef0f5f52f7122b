/*
 * Shows for one line a table with a target for each redirect type, and below it check boxes for
 * further rules. The targets are read through `redirectOf` from the route that the binding holds.
 * An edit builds a whole changed route from that one and hands it to `route.set`, which sends it
 * off. Only one piece of state is local: the type for which a number was picked but not yet
 * entered. It overrides the stored target in the select until `change` or another choice clears
 * it.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import type { Route, RouteSettings } from '../../../api/messages/routes';
import { TranslatePipe } from '../../widgets/translate';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import {
  type RedirectTarget,
  type RedirectType,
  type RouteRule,
  redirectOf,
  redirectTypes,
  routeRules,
  usualRingMsecs,
  usualRoute,
  withoutRedirects,
  withRedirect,
} from './redirects';

/** Where the calls of one line go when nobody takes them here. Each choice is stored at once. */
@Component({
  selector: 'route-redirections',
  imports: [TranslatePipe],
  template: `
    <table class="table">
      <thead>
        <tr>
          <th scope="col">{{ 'redirect.when' | translate }}</th>
          <th scope="col">{{ 'redirect.target' | translate }}</th>
        </tr>
      </thead>
      <tbody>
        @for (type of types; track type) {
          @let target = targetOf(type);
          @let name = 'redirect.' + type | translate;
          <tr>
            <th scope="row">
              {{ name }}
              @if (type === 'AfterTime' && target.to !== 'Nobody') {
                <label class="line after">
                  <input
                    #time
                    class="input num"
                    type="number"
                    min="1"
                    max="600"
                    [value]="(target.afterMsecs ?? usualRingMsecs) / 1000"
                    (change)="change(type, { ...target, afterMsecs: time.valueAsNumber * 1000 })"
                  />
                  {{ 'redirect.seconds' | translate }}
                </label>
              }
            </th>
            <td>
              <div class="line">
                <span class="select">
                  <select
                    class="input"
                    #kind
                    [attr.aria-label]="name"
                    [disabled]="type !== 'Immediate' && allAtOnce()"
                    (change)="choose(type, kind.value)"
                  >
                    @for (option of options(); track option) {
                      <option [value]="option" [selected]="option === kindOf(type)">
                        {{ 'redirect.to.' + option | translate }}
                      </option>
                    }
                  </select>
                  <i class="icon icon-chevron-down" aria-hidden="true"></i>
                </span>
                @if (kindOf(type) === 'Number') {
                  <input
                    #number
                    class="input"
                    type="tel"
                    [attr.aria-label]="'redirect.number' | translate: name"
                    [placeholder]="'profile.target.number' | translate"
                    [value]="target.number ?? ''"
                    (change)="change(type, { ...target, to: 'Number', number: number.value })"
                  />
                }
              </div>
            </td>
          </tr>
        }
      </tbody>
    </table>
    <details [open]="hasUnusualRules()">
      <summary>{{ 'redirect.more' | translate }}</summary>
      @for (group of rules; track group.label) {
        <fieldset>
          <legend>{{ group.label | translate }}</legend>
          @for (rule of group.rules; track rule) {
            <label class="choice">
              <input
                #box
                class="check"
                type="checkbox"
                [checked]="route.value()?.[rule]"
                (change)="changeRule(rule, box.checked)"
              />
              {{ 'redirect.' + rule | translate }}
            </label>
          }
        </fieldset>
      }
    </details>
    @if (isRedirected()) {
      <button class="btn btn-quiet" type="button" (click)="clear()">
        <i class="icon icon-undo" aria-hidden="true"></i>{{ 'redirect.clear' | translate }}
      </button>
    }
    @if (line().route?.dontChangeWithProfile) {
      <p class="caption muted">{{ 'redirect.keptByLine' | translate }}</p>
    }
  `,
  styles: `
    :host { display: block; }
    .table { table-layout: fixed; }
    .select, .line > .input { flex: 1 1 0; min-width: 0; }
    th[scope=row] { font-weight: inherit; white-space: normal; }
    .after { --gap: var(--space-1); }
    .after .input { flex: none; width: 4.5rem; }
    summary { cursor: pointer; color: var(--accent); padding-block: var(--space-2); }
    fieldset { display: flex; flex-wrap: wrap; gap: 0 var(--space-4); border: 0; padding: 0 0 var(--space-2); }
    legend { padding: 0; color: var(--text-muted); }
  `,
})
export class RedirectionsComponent {
  readonly line = input.required<RouteSettings>();

  protected readonly types = redirectTypes;
  protected readonly usualRingMsecs = usualRingMsecs;
  private readonly updates = inject(VoipSettingsUpdateService);
  protected readonly rules = routeRules;
  /**
   * The complete route is sent, not just the changed field, so each edit must start from the
   * present `route.value()`. That value can be undefined for a line without a route, which is why
   * the methods below check it first.
   */
  protected readonly route = bindRequest<Route>(
    computed(() => this.line().route),
    (route) => this.updates.updateRouteRedirects(0, [route]),
    { errorKey: 'profile.active.route.redirects.failed' },
  );
  /** "A number" was chosen, which is still to be typed. */
  private readonly awaited = signal<RedirectType | undefined>(undefined);

  /**
   * The answering machine is offered only if the route names one; a missing id and an id of 0 both
   * leave just the other two choices.
   */
  protected readonly options = computed((): readonly RedirectTarget['to'][] =>
    this.route.value()?.answeringMachineId ? ['Nobody', 'AnsweringMachine', 'Number'] : ['Nobody', 'Number'],
  );
  /**
   * A redirect that applies immediately leaves no call for the other conditions, so the template
   * disables their selects while this is true.
   */
  protected readonly allAtOnce = computed(() => this.targetOf('Immediate').to !== 'Nobody');

  /**
   * Without a route each type reads as 'Nobody', so the table can still be drawn.
   */
  protected targetOf(type: RedirectType): RedirectTarget {
    const route = this.route.value();
    return route ? redirectOf(route, type) : { to: 'Nobody' };
  }

  /**
   * The pending choice wins over the stored target. If 'AfterTime' is stored as 'Nobody' and the
   * user picks 'Number', this returns 'Number', and the field for typing it appears although
   * nothing has been sent.
   */
  protected kindOf(type: RedirectType): RedirectTarget['to'] {
    return this.awaited() === type ? 'Number' : this.targetOf(type).to;
  }

  protected readonly isRedirected = computed(() =>
    redirectTypes.some((type) => this.targetOf(type).to !== 'Nobody'),
  );
  /**
   * Compares the `line` input, not the value being edited, with the usual rules. One differing
   * rule is enough to open the section, so that a setting out of the ordinary is not overlooked.
   */
  protected readonly hasUnusualRules = computed(() =>
    routeRules.some(({ rules }) => rules.some((rule) => this.line().route?.[rule] !== usualRoute[rule])),
  );

  protected changeRule(rule: RouteRule, on: boolean): void {
    const route = this.route.value();
    // The copy keeps the current route object unchanged, and the computed key overwrites just the
    // one rule in it.
    if (route) void this.route.set(Object.assign(route.deepCopy(), { [rule]: on }));
  }

  protected clear(): void {
    const route = this.route.value();
    if (route) void this.route.set(withoutRedirects(route));
  }

  /**
   * Choosing 'Number' sends nothing, because the target is incomplete until the field has been
   * filled in; it only marks the type as awaited. The other kinds need no further input and are
   * stored straight away. The cast holds because the select is filled from `options`.
   */
  protected choose(type: RedirectType, kind: string): void {
    this.awaited.set(kind === 'Number' ? type : undefined);
    if (kind !== 'Number') this.change(type, { to: kind as RedirectTarget['to'] });
  }

  /**
   * The template spreads the present target and replaces one part of it, so the rest is kept.
   * Changing the time to 20 seconds passes `afterMsecs` 20000 together with the same `to` and
   * number.
   */
  protected change(type: RedirectType, target: RedirectTarget): void {
    const route = this.route.value();
    if (!route) return;
    // From here on the select shows what the route says again, whichever way the change was made.
    this.awaited.set(undefined);
    // A number that is empty or only blanks would be a redirect without a destination, so it is
    // turned into 'Nobody'. Emptying a field that held 123 therefore removes that redirect.
    const wanted = target.to === 'Number' && !target.number?.trim() ? { to: 'Nobody' as const } : target;
    void this.route.set(withRedirect(route, type, wanted));
  }
}
