/*
 * Shows and edits the redirections of one or several routes within a form, and warns where timed
 * ones have no effect. The form state is the single source: the selected objects are overlaid with
 * the pending edits, and from these lines come the targets, their differences and whether anything
 * is redirected at all. Choices made in the table go back as edits of single form fields, which in
 * turn renews everything computed from them.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { LoginService } from '#api/contract/login';
import type { RouteDetails } from '#api/messages/route-administration';
import { Route } from '#api/messages/routes';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { RedirectionTableComponent } from '#features/settings/shared/redirection-table.component';
import {
  mayReadRedirects,
  noRedirects,
  type RedirectTarget,
  type RedirectType,
  redirectChanges,
  redirectOf,
  redirectTypes,
} from '#features/settings/shared/redirects';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { distinctValues } from '#ui/forms/state/values';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';

/** Where the line's calls go, as a part of its form; what differs between several lines stays until it is chosen anew. */
@Component({
  selector: 'route-redirection',
  imports: [RedirectionTableComponent, TranslatePipe],
  template: `
    @if (visible()) {
      <redirection-table
        [route]="route()"
        [hasVoiceMail]="hasVoiceMail()"
        [differing]="differing()"
        [disabled]="field().disabled()"
        [hidesNumbers]="!mayRead()"
        (redirect)="redirect($event.type, $event.target)"
      />
      @if (!field().disabled() && anyRedirect()) {
        <button class="btn btn-quiet" type="button" (click)="clear()">
          {{ 'route-redirection.clear' | translate }}
        </button>
      }
    }
  `,
})
export class RouteRedirectionComponent {
  private readonly form = inject(FormStateDirective).state;
  /**
   * Stands for all redirect fields: its state decides whether the whole table is disabled, and the
   * right to read it whether the table is shown.
   */
  protected readonly field = computed(() => this.form().field('route.nextDestination'));
  protected readonly visible = computed(() => {
    const { allowedReadFields } = this.form().content();
    // A missing set means no restriction, so the table is shown then.
    return !allowedReadFields || allowedReadFields.has('route.nextDestination');
  });
  protected readonly route = computed(() => this.form().value<Route>('route'));

  /**
   * Undefined while the table is not rendered, hence the optional call in clear().
   */
  private readonly table = viewChild(RedirectionTableComponent);

  private readonly rights = inject(RightsService);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly mayRead = computed(() => {
    const route = this.route();
    // Whoever may edit the route also sees its numbers, and without a route there is nothing to
    // hide. Only the remaining cases go through the rights check.
    if (!route || this.form().content().editAllowed) return true;
    // Until the user is known, no groups and company 0 are passed on.
    const { userVisibleGroupIds = [], userCompanyId = 0 } = this.user() ?? {};
    return mayReadRedirects(route, {
      hasRight: (right) => this.rights.hasRight(right),
      ownRouteIds: this.telephony()?.routeSettings?.map(({ routeId }) => routeId) ?? [],
      groupIds: userVisibleGroupIds,
      companyId: userCompanyId,
    });
  });

  /** Each with what has been changed for all. */
  private readonly lines = computed(() => {
    // Turns form paths into property names: 'route.busyDestination' becomes 'busyDestination',
    // ready to be laid over a Route.
    const edits = [...this.form().edits()].map(([path, value]) => [path.replace('route.', ''), value]);
    const routes = this.form().objects() as readonly RouteDetails[];
    // The edits go onto deep copies, as Object.assign would otherwise change the form's own
    // objects. The same edits are applied to every line.
    return routes.map(
      ({ route }): Route => Object.assign(route?.deepCopy() ?? new Route(), Object.fromEntries(edits)),
    );
  });
  /**
   * One line without an answering machine is enough to make this false, as a missing id is not
   * greater than 0.
   */
  protected readonly hasVoiceMail = computed(() =>
    this.lines().every(({ answeringMachineId }) => answeringMachineId > 0),
  );
  private readonly targets = computed(() =>
    this.lines().map((line) => new Map(redirectTypes.map((type) => [type, redirectOf(line, type)]))),
  );
  /**
   * Keeps only the types on which the lines disagree, with the number of different targets. If
   * three lines send a type to A, A and B, its count is 2; if all three send it to A, the count is
   * 1 and the entry is dropped.
   */
  protected readonly differing = computed(() => {
    const ways = (type: RedirectType) => distinctValues(this.targets().map((targets) => targets.get(type)));
    return new Map(
      redirectTypes.map((type) => [type, ways(type).length] as const).filter(([, count]) => count > 1),
    );
  });
  /**
   * One target other than 'Nobody' on a single line is enough to offer the button for clearing.
   */
  protected readonly anyRedirect = computed(() =>
    this.targets().some((targets) => [...targets.values()].some(({ to }) => to !== 'Nobody')),
  );

  protected redirect(type: RedirectType, target: RedirectTarget): void {
    // The changes are worked out from the form's current route, so without one nothing is written.
    const route = this.route();
    if (route) this.write(redirectChanges(route, type, target));
  }

  protected clear(): void {
    // Overwrites the redirects of all selected lines, then has the table drop what it was still
    // waiting for.
    this.write(noRedirects);
    this.table()?.forgetAwaited();
  }

  private write(changes: Partial<Route>): void {
    // Each property is set through its own form field, so it counts as an edit and shows up in
    // lines.
    for (const [name, value] of Object.entries(changes)) this.form().field(`route.${name}`).set(value);
  }
}

/** Redirections for certain times do nothing on a line that redirects no calls at all. */
@Component({
  selector: 'redirection-off',
  imports: [TranslatePipe],
  template: `
    @if (isOff()) {
      <p class="banner tone-warning">
        <i class="icon icon-warning" aria-hidden="true"></i>{{ 'route.timedRedirects.off' | translate }}
      </p>
    }
  `,
})
export class RedirectionOffComponent {
  private readonly form = inject(FormStateDirective).state;
  protected readonly isOff = computed(() => {
    const route = this.form().value<Route>('route');
    // Either kind of call is enough: redirecting only internal or only external calls keeps the
    // warning away.
    const redirects = route?.redirectInternalCalls || route?.redirectExternalCalls;
    // Needs a single line with at least one timed redirection; an empty or missing list gives
    // false.
    return !this.form().multiselect() && !!route?.timedRedirects?.length && !redirects;
  });
}
