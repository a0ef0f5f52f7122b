import { Component, computed, input, model } from '@angular/core';
import type { PresenceSign } from '#ui/widgets/avatar';
import { TranslatePipe } from '#ui/widgets/translate';
import { agentStatusNames, type CurrentAgentStatus } from '../model/user-config';

const order = ['active', 'available', 'reworking', 'dnd', 'offline'] as const satisfies CurrentAgentStatus[];

export const statusColours: Readonly<Record<CurrentAgentStatus, string>> = {
  active: 'var(--presence-on-phone)',
  available: 'var(--presence-online)',
  reworking: 'var(--presence-away)',
  dnd: 'var(--presence-dnd)',
  offline: 'var(--presence-offline)',
};

export const statusSigns = {
  available: 'online',
  active: 'phone',
  reworking: 'away',
  dnd: 'dnd',
  offline: 'offline',
} as const satisfies Record<CurrentAgentStatus, PresenceSign>;

/** How many people do what, as a bar; the words below choose whom the list shows. */
@Component({
  selector: 'cc-agent-status-filter',
  imports: [TranslatePipe],
  template: `
    <div class="stacked" aria-hidden="true">
      @for (part of parts(); track part.status) {
        @if (part.count) { <i [style.--n]="part.count" [style.--c]="part.colour"></i> }
      }
    </div>
    <div class="legend" role="group" [attr.aria-label]="'app.callcenter.agent.details.status' | translate">
      @for (part of parts(); track part.status) {
        <button
          type="button"
          [attr.aria-pressed]="filteredStatus().includes(part.status)"
          [class.muted]="filteredStatus().length && !filteredStatus().includes(part.status)"
          [title]="'app.callcenter.route-agents.' + part.status | translate"
          (click)="toggleFilteredStatus(part.status)"
        >
          <span [class]="'presence presence-' + part.sign" aria-hidden="true"></span>{{ 'app.callcenter.route-agents.' + part.status + '.label' | translate }}
          <b>{{ part.count }}</b>
        </button>
      }
      @if (filteredStatus().length) {
        <button type="button" class="link" (click)="filteredStatus.set([])">{{ 'generic.all' | translate }}</button>
      }
    </div>
  `,
  styles: `
    :host { display: grid; gap: var(--space-2); }
    button { display: inline-flex; align-items: center; gap: 0.375rem; min-height: 1.5rem; }
    button.muted { opacity: 0.55; }
    [aria-pressed="true"] { color: var(--text); font-weight: var(--weight-strong); }
  `,
})
export class CcAgentStatusFilterComponent {
  readonly statuses = input.required<readonly CurrentAgentStatus[]>();
  /** An empty list shows everybody. */
  readonly filteredStatus = model<readonly CurrentAgentStatus[]>([]);

  protected readonly parts = computed(() =>
    order.map((status) => ({
      status,
      colour: statusColours[status],
      sign: statusSigns[status],
      count: this.statuses().filter((present) => present === status).length,
    })),
  );

  toggleFilteredStatus(status: CurrentAgentStatus): void {
    const chosen = new Set(this.filteredStatus());
    if (!chosen.delete(status)) chosen.add(status);
    this.filteredStatus.set(agentStatusNames.filter((name) => chosen.has(name)));
  }
}
