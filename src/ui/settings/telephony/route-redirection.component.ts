/*
 * Edits the redirects of one line, for the user or for another person. The table of targets is
 * left to `redirection-table`, which receives the current route and emits a changed one; the rule
 * check boxes and the clearing button are handled here. All three ways of editing end in
 * `route.set`, so a single request stores the whole route.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { Route, RouteSettings } from '../../../api/messages/routes';
import { TranslatePipe } from '../../widgets/translate';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { RedirectionTableComponent } from '../shared/redirection-table.component';
import {
  type RouteRule,
  redirectOf,
  redirectTypes,
  routeRules,
  usualRoute,
  withoutRedirects,
} from '../shared/redirects';

/** Where the calls of one line go when nobody takes them here. Each choice is stored at once. */
@Component({
  selector: 'route-redirection',
  imports: [RedirectionTableComponent, TranslatePipe],
  template: `
    <redirection-table [route]="route.value()" (routeChange)="route.set($event)" />
    <details #more [open]="hasUnusualRules() || more.open">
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
    summary { cursor: pointer; color: var(--accent); padding-block: var(--space-2); }
    fieldset { display: flex; flex-wrap: wrap; gap: 0 var(--space-4); border: 0; padding: 0 0 var(--space-2); }
    legend { padding: 0; color: var(--text-muted); }
  `,
})
export class RouteRedirectionComponent {
  readonly line = input.required<RouteSettings>();
  /** 0 for the user. */
  readonly personId = input(0);

  private readonly updates = inject(VoipSettingsUpdateService);
  protected readonly rules = routeRules;
  /**
   * `personId` is read inside the request, so a changed input applies to the next edit without a
   * new binding.
   */
  protected readonly route = bindRequest<Route>(
    computed(() => this.line().route),
    (route) => this.updates.updateRouteRedirects(this.personId(), [route]),
    { errorKey: 'profile.active.route.redirects.failed' },
  );
  /**
   * One type with a target other than 'Nobody' suffices to offer the clearing button. Without a
   * route there is nothing to clear.
   */
  protected readonly isRedirected = computed(() => {
    const route = this.route.value();
    return !!route && redirectTypes.some((type) => redirectOf(route, type).to !== 'Nobody');
  });
  /**
   * Looks at the `line` input rather than at the edited value. The template combines this with the
   * present `more.open`: when the last unusual rule is reset this turns false, but the section
   * that the user is working in stays open.
   */
  protected readonly hasUnusualRules = computed(() =>
    routeRules.some(({ rules }) => rules.some((rule) => this.line().route?.[rule] !== usualRoute[rule])),
  );

  protected changeRule(rule: RouteRule, on: boolean): void {
    const route = this.route.value();
    // Works on a copy, so the object that the table and the check boxes are drawn from is not
    // changed in place.
    if (route) void this.route.set(Object.assign(route.deepCopy(), { [rule]: on }));
  }

  protected clear(): void {
    const route = this.route.value();
    if (route) void this.route.set(withoutRedirects(route));
  }
}
