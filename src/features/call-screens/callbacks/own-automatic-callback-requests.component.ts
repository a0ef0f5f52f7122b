import { Component, computed, inject } from '@angular/core';
import { AutomaticCallbackRequestClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoUpdateRequest } from '#api/contract/entities';
import type { AutomaticCallbackRequest } from '#api/messages/callbacks';
import { injectNamesById } from '#features/calls/shared/names-by-id';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { DateHelper } from '#foundation/contract/dates';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { OwnCallbacks } from './own-automatic-callback-requests';

/** The callbacks that the user has asked for, and those that others wait for. */
@Component({
  selector: 'own-automatic-callback-requests',
  imports: [AvatarComponent, PopupAnchorDirective, TooltipDirective, TranslatePipe],
  template: `
    @for (callback of callbacks(); track callback.id) {
      <div class="row">
        <avatar [contactId]="callback.personId" [name]="callback.name" />
        <button class="row-main" type="button" [clickPopup]="callback.card">
          <span class="row-name">{{ callback.name || callback.number }}</span>
          <small>
            {{ 'app.automaticCallbackRequest.own.' + (callback.outgoing ? 'outgoing' : 'incoming') | translate }},
            {{ 'CallbackRequestAutomaticMode.' + callback.mode | translate }}
            @if (callback.line) { · {{ 'callCard.over' | translate: callback.line }} }
            @if (callback.until) { · {{ 'app.automaticCallbackRequest.own.until' | translate: callback.until }} }
          </small>
        </button>
        <span class="row-end">
          @if (callback.outgoing) {
            <button class="btn btn-icon btn-quiet" type="button" [text-tooltip]="'generic.delete' | translate" (click)="remove(callback.id)">
              <i class="icon icon-delete" aria-hidden="true"></i>
            </button>
          }
        </span>
      </div>
    } @empty {
      <p class="muted" role="status">{{ 'app.automaticCallbackRequest.own.none' | translate }}</p>
    }
  `,
  styles: 'small { white-space: normal; }',
})
export class OwnAutomaticCallbackRequestsComponent {
  private readonly actions = inject(CallControlMenu);
  private readonly client = new AutomaticCallbackRequestClientService(inject(ApiClientService));

  private readonly own = inject(OwnCallbacks);

  private readonly nameOf = injectNamesById(() => [
    ...this.own.outgoing().flatMap(
      (request) =>
        [
          { type: 'Contact', id: request.targetPersonId },
          { type: 'Route', id: request.targetRouteId },
        ] as const,
    ),
    ...this.own.incoming().flatMap(
      (request) =>
        [
          { type: 'Contact', id: request.sourcePersonId },
          { type: 'Route', id: request.sourceRouteId },
        ] as const,
    ),
  ]);

  protected readonly callbacks = computed(() => [
    ...this.own.outgoing().map((request) => this.describe(request, true)),
    ...this.own.incoming().map((request) => this.describe(request, false)),
  ]);

  protected remove(id: number): void {
    void this.actions.once(`Remove callback ${id}`, async () => {
      const request = DaoUpdateRequest.of({ requestType: 'Delete', ids: [id] });
      return !!(await this.client.update(request)).success;
    });
  }

  private describe(request: AutomaticCallbackRequest, outgoing: boolean) {
    const { id, mode, expires } = request;
    const personId = outgoing ? request.targetPersonId : request.sourcePersonId;
    const routeId = outgoing ? request.targetRouteId : request.sourceRouteId;
    // That of an incoming one is the user's own.
    const number = outgoing ? request.targetNumber : undefined;
    const person = this.nameOf({ type: 'Contact', id: personId });
    const line = this.nameOf({ type: 'Route', id: routeId });
    const isToday = expires?.toDateString() === new Date().toDateString();
    const until = expires && (isToday ? DateHelper.formatTime(expires) : DateHelper.formatDateTime(expires));
    const card = popupForDialCard(() => ({ personId, routeId, phoneNumber: number }));
    return {
      id,
      mode,
      outgoing,
      personId,
      number,
      name: person || line,
      line: outgoing && person ? line : undefined,
      until,
      card,
    };
  }
}
