import {
  CdkDrag,
  type CdkDragDrop,
  CdkDragPlaceholder,
  CdkDropList,
  CdkDropListGroup,
} from '@angular/cdk/drag-drop';
import { booleanAttribute, Component, inject, input, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { AppRef } from '#ui/frame/contract/layout';
import { callDropApp } from '../contract/apps';
import { CallDisplayComponent } from '../shared/call-display.component';
import { type CallPlace, CallPlaces } from '../shared/call-places';
import { ConferenceCallComponent } from '../shared/conference-call.component';
import { canBecomeOne } from '../shared/partners';
import { KeepsHeightDirective } from './keeps-height.directive';

/** Cards of calls; one that is dragged onto another becomes one with it, in a way that the user chooses. */
@Component({
  selector: 'draggable-calls',
  imports: [
    CallDisplayComponent,
    CdkDrag,
    CdkDragPlaceholder,
    CdkDropList,
    CdkDropListGroup,
    ConferenceCallComponent,
    KeepsHeightDirective,
  ],
  host: { '[class.floating]': 'floating()', '[class.over]': `place() === 'Card'` },
  template: `
    <div class="plain" cdkDropListGroup>
      @for (call of calls(); track call.callId) {
        <div
          cdkDropList
          cdkDropListSortingDisabled
          [cdkDropListData]="call"
          [cdkDropListEnterPredicate]="mayEnter"
          [class.accepts]="accepts(call)"
          [class.open]="!!places.panelOf(call, place())"
          [keepsHeight]="steady() || !!dragged()"
          (cdkDropListDropped)="drop($event)"
        >
          <call-display
            cdkDrag
            [cdkDragData]="call"
            [cdkDragStartDelay]="dragDelay"
            [cdkDragDisabled]="disabled() || call.status !== 'Open'"
            [call]="call"
            [floating]="floating()"
            [place]="place()"
            (cdkDragStarted)="dragged.set(call)"
            (cdkDragEnded)="dragged.set(undefined)"
          >
            <ng-template cdkDragPlaceholder />
          </call-display>
        </div>
      }
      @for (entry of conferences(); track entry[0]) {
        <div
          cdkDropList
          cdkDropListSortingDisabled
          [cdkDropListData]="entry[1][0]!"
          [cdkDropListEnterPredicate]="mayEnter"
          [class.accepts]="accepts(entry[1][0]!)"
          [keepsHeight]="steady() || !!dragged()"
          (cdkDropListDropped)="drop($event)"
        >
          <conference-call [calls]="entry[1]" [floating]="floating()" [place]="place()" />
        </div>
      }
    </div>
  `,
  styles: `
    :host, .plain { display: contents; }
    .cdk-drop-list { max-width: 100%; min-height: var(--kept); }
    /* In a column, calls have the height that --room gives them, whatever stands below. */
    :host(.over) { position: relative; z-index: 1; display: flex; flex: none; flex-direction: column; gap: inherit; max-height: var(--room); }
    :host(.over):not(:has(.cdk-drop-list)) { display: none; }
    /* Without room for all, whoever calls stays in sight: first the cards give back what they don't need … */
    :host(.over) .cdk-drop-list { flex-basis: var(--kept); flex-shrink: 1000; min-height: auto; }
    /* … and a talk, or what is open with a call, scrolls in its own card. */
    :host(.over) .cdk-drop-list:is(.open, :has(> .is-active)) { display: grid; grid: minmax(0, auto) / 100%; flex: 0 1 auto; min-height: 5.5rem; }
    :host(.over) .cdk-drop-list.open { min-height: 11rem; }
    :host(.over) .cdk-drop-list:is(.open, :has(> .is-active))::before { content: ""; grid-area: 1 / 1; height: var(--kept); max-height: 100%; }
    :host(.over) .cdk-drop-list > * { grid-area: 1 / 1; align-self: start; max-height: 100%; overflow-y: auto; }
    .accepts { outline: 2px dashed var(--accent); outline-offset: 2px; border-radius: var(--radius-l); }
  `,
})
export class DraggableCallsComponent {
  readonly calls = input.required<readonly Call[]>();
  /** By their ids. */
  readonly conferences = input.required<readonly (readonly [string, readonly Call[]])[]>();
  readonly floating = input(false, { transform: booleanAttribute });
  readonly place = input<CallPlace>('Card');
  readonly disabled = input(false);
  /** Somebody is at them. */
  readonly steady = input(false);

  protected readonly places = inject(CallPlaces);
  private readonly app = inject(AppRef);
  /** A finger that moves at once scrolls. */
  protected readonly dragDelay = { touch: 300, mouse: 0 };
  protected readonly dragged = signal<Call | undefined>(undefined);

  /** Whether the dragged call may be let go here. */
  protected accepts(target: Call): boolean {
    const dragged = this.dragged();
    return !!dragged && canBecomeOne(dragged, target);
  }

  protected readonly mayEnter = ({ data }: CdkDrag<Call>, { data: target }: CdkDropList<Call>) =>
    data === target || canBecomeOne(data, target);

  protected drop({ item, container, previousContainer }: CdkDragDrop<Call, Call, Call>): void {
    if (container === previousContainer) return;
    const settings = { sourceCallId: item.data.callId, targetCallId: container.data.callId };
    void this.app.openAssociatePopup(container.element, 'drop', callDropApp, settings);
  }
}
