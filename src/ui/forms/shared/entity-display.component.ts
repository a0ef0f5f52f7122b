import { booleanAttribute, Component, computed, ElementRef, inject, input } from '@angular/core';
import type { EntityId } from '#api/contract/messages';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { latestOf } from '#ui/frame/contract/signals';
import { injectEntityPopups } from './open-entities';

/** The name of anything that the server stores. A click opens it, if there is an app for it. */
@Component({
  selector: 'entity-display',
  host: { class: 'line' },
  template: `
    @if (showIcon() && icon(); as icon) { <i [class]="'icon icon-s ' + icon" aria-hidden="true"></i> }
    @if (canOpen()) {
      <button type="button" class="link cut" [title]="text()" (click)="open($event)">{{ text() }}</button>
    } @else {
      <span class="cut" [title]="text()">{{ text() }}</span>
    }
  `,
  styles: ':host { --gap: var(--space-1); display: inline-flex; }',
})
export class EntityDisplayComponent {
  readonly className = input.required<string>();
  readonly id = input.required<EntityId>();
  readonly showIcon = input(false, { transform: booleanAttribute });
  readonly disableClick = input(false);
  /** Until the name is known. */
  readonly fallback = input('');

  private readonly displays = inject(EntityDisplayService, { optional: true });
  private readonly popups = injectEntityPopups();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);

  private readonly display = latestOf(() => this.displays?.observeById(this.className(), this.id()));
  protected readonly text = computed(() => this.display()?.fullDisplay ?? this.fallback());
  protected readonly icon = computed(() => this.displays?.getCssIcon(this.className(), this.display()?.id));
  private readonly type = computed(() => this.display()?.type ?? this.className());
  protected readonly canOpen = computed(() => !this.disableClick() && this.popups.canOpen(this.type()));

  protected open(event: Event): void {
    event.stopPropagation();
    this.popups.open(this.type(), [this.id()], this.element);
  }
}
