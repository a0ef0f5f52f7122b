import { CdkDrag, type CdkDragDrop, CdkDropList, CdkDropListGroup } from '@angular/cdk/drag-drop';
import { Component, computed, inject, model, signal } from '@angular/core';
import { type Call, ConferenceCallHelper } from '../../calls/contract/call-model';
import { AppRef } from '../../shell/contract/layout';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TranslatePipe } from '../../widgets/translate';
import { type ActiveCallFilter, callDropApp } from '../contract/apps';
import { CallActions } from '../shared/call-actions';
import { CallCardComponent } from '../shared/call-card.component';
import { ConferenceCallComponent } from '../shared/conference-call.component';
import { secondsTick } from '../shared/own-calls';
import { canBecomeOne } from '../shared/partners';

/** Calls side by side; one that is dragged onto another becomes one with it, in a way that the user chooses. */
@Component({
  selector: 'active-calls-list',
  imports: [
    CallCardComponent,
    CdkDrag,
    CdkDropList,
    CdkDropListGroup,
    ConferenceCallComponent,
    TranslatePipe,
  ],
  templateUrl: './active-calls-list.component.html',
  styleUrl: './active-calls-list.component.css',
})
export class ActiveCallsListComponent {
  readonly callFilter = model<ActiveCallFilter>('Active');

  private readonly app = inject(AppRef);
  private readonly control = inject(CallActions).control;
  private readonly mayReadAll = inject(RightsService).hasRight('ReadGroupActiveCalls');
  protected readonly filters: readonly ActiveCallFilter[] = this.mayReadAll
    ? ['Active', 'Own', 'All']
    : ['Active', 'Own'];
  private readonly lists = {
    Active: dataEventToSignal(this.control.ownActiveCalls),
    Own: dataEventToSignal(this.control.ownGroupCalls),
    ...(this.mayReadAll && { All: dataEventToSignal(this.control.allCalls) }),
  };

  private readonly calls = computed(() => {
    const list = this.lists[this.callFilter()] ?? this.lists.Active;
    return list()?.calls ?? [];
  });
  protected readonly single = computed(() => this.calls().filter(({ conferenceId }) => !conferenceId));
  protected readonly conferences = computed(() =>
    [...ConferenceCallHelper.filterConferenceCalls(this.calls())].sort(([a], [b]) => a.localeCompare(b)),
  );
  protected readonly now = secondsTick();

  protected readonly dragged = signal<Call | undefined>(undefined);
  /** Whether the dragged call may be let go here. */
  protected readonly accepts = (target: Call) => {
    const dragged = this.dragged();
    return !!dragged && canBecomeOne(dragged, target);
  };
  protected readonly mayEnter = ({ data }: CdkDrag<Call>, { data: target }: CdkDropList<Call>) =>
    data === target || canBecomeOne(data, target);

  protected drop({ item, container, previousContainer }: CdkDragDrop<Call, Call, Call>): void {
    if (container === previousContainer) return;
    const settings = { sourceCallId: item.data.callId, targetCallId: container.data.callId };
    void this.app.openAssociatePopup(container.element, 'drop', callDropApp, settings);
  }
}
