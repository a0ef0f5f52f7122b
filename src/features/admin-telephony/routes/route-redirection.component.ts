import { Component, computed, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import type { Route } from '#api/messages/routes';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { RedirectionTableComponent } from '#features/settings/shared/redirection-table.component';
import { mayReadRedirects } from '#features/settings/shared/redirects';
import { EqualityHelper } from '#foundation/contract/equality';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { routeFields } from './route-fields';

const redirectFields = routeFields.fieldDescriptions
  .filter(({ fieldLists }) => fieldLists.includes('ApiWriteRedirs'))
  .map(({ fieldName }) => fieldName as keyof Route);

/** Where the line's calls go, as a part of its form; what differs between several lines stays until it is chosen anew. */
@Component({
  selector: 'route-redirection',
  imports: [RedirectionTableComponent],
  template: `
    @if (visible()) {
      <redirection-table
        [route]="route()"
        [disabled]="field().disabled()"
        [hidesNumbers]="!mayRead()"
        (routeChange)="change($event)"
      />
    }
  `,
})
export class RouteRedirectionComponent {
  private readonly form = inject(FormStateDirective).state;
  protected readonly field = computed(() => this.form().field('route.nextDestination'));
  protected readonly visible = computed(() => {
    const { allowedReadFields } = this.form().content();
    return !allowedReadFields || allowedReadFields.has('route.nextDestination');
  });
  protected readonly route = computed(() => this.form().value<Route>('route'));

  private readonly rights = inject(RightsService);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly mayRead = computed(() => {
    const route = this.route();
    if (!route || this.form().content().editAllowed) return true;
    const { userVisibleGroupIds = [], userCompanyId = 0 } = this.user() ?? {};
    return mayReadRedirects(route, {
      hasRight: (right) => this.rights.hasRight(right),
      ownRouteIds: this.telephony()?.routeSettings?.map(({ routeId }) => routeId) ?? [],
      groupIds: userVisibleGroupIds,
      companyId: userCompanyId,
    });
  });

  protected change(wanted: Route): void {
    const present = this.route();
    for (const name of redirectFields) {
      if (!EqualityHelper.equals(present?.[name], wanted[name]))
        this.form().field(`route.${name}`).set(wanted[name]);
    }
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
    const redirects = route?.redirectInternalCalls || route?.redirectExternalCalls;
    return !this.form().multiselect() && !!route?.timedRedirects?.length && !redirects;
  });
}
