import { Component, computed, inject, signal } from '@angular/core';
import type { RouteSettings } from '#api/messages/routes';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { AppRef } from '#ui/frame/contract/layout';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';

/** A list of lines, of which the user picks one. */
@Component({
  selector: 'manage-routes-popup',
  imports: [EntityDisplayComponent, KeyListDirective, KeyListItemDirective],
  template: `
    <div ui-key-list>
      @for (line of routeSettings(); track line.routeId) {
        <button class="menu-item" type="button" ui-key-item (click)="onSelect(line)">
          <entity-display
            className="Route"
            [id]="line.routeId"
            [fallback]="line.route?.name ?? ''"
            [showIcon]="true"
            [disableClick]="true"
          />
          <span class="grow"></span>
          <span class="num muted">{{ line.route?.internalNumber || line.route?.preferredIdentity }}</span>
        </button>
      }
    </div>
  `,
  styles: ':host { display: block; padding: var(--space-2); }',
})
export class ManageRoutesPopupComponent {
  private readonly app = inject(AppRef);
  private readonly offered = signal<{
    readonly routes: () => readonly RouteSettings[];
    readonly picked: (line: RouteSettings) => void;
  }>({ routes: () => [], picked: () => {} });
  protected readonly routeSettings = computed(() => this.offered().routes());

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 375 }] });
  }

  offer(routes: () => readonly RouteSettings[], picked: (line: RouteSettings) => void): void {
    this.offered.set({ routes, picked });
  }

  protected onSelect(line: RouteSettings): void {
    this.app.close();
    this.offered().picked(line);
  }
}
