import { CdkMenu, CdkMenuTrigger } from '@angular/cdk/menu';
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import type { EntityId } from '../../../api/messages/envelope';
import { TranslatePipe } from '../../widgets/translate';
import { EntityDisplayComponent } from './entity-display.component';

/** The names of several entities; where they are too many, the rest opens on a click. */
@Component({
  selector: 'entity-list-display',
  imports: [CdkMenu, CdkMenuTrigger, EntityDisplayComponent, TranslatePipe],
  host: { '[class]': "oneLine() ? 'line' : 'stack'" },
  template: `
    @for (id of shown(); track id) {
      <span class="line">
        <entity-display [className]="className()" [id]="id" [showIcon]="showIcon()" />
        @if (showEntityDeleteButtons()) {
          <button
            class="btn btn-icon btn-quiet btn-s"
            type="button"
            [attr.aria-label]="'form.removeValue' | translate"
            (click)="entityDeleted.emit(id)"
          >
            <i class="icon icon-close" aria-hidden="true"></i>
          </button>
        }
      </span>
    }
    @if (entityIds().length > shown().length) {
      <button class="link" type="button" [cdkMenuTriggerFor]="all">
        {{ 'entity.list.display.showAll' | translate: entityIds().length }}
      </button>
    }
    <ng-template #all>
      <div class="popup menu" cdkMenu>
        @for (id of entityIds(); track id) {
          <entity-display class="menu-item" [className]="className()" [id]="id" [showIcon]="showIcon()" />
        }
      </div>
    </ng-template>
  `,
  styles: `
    :host { --gap: var(--space-1); }
    .menu { max-height: 20rem; overflow: auto; }
  `,
})
export class EntityListDisplayComponent {
  readonly entityIds = input.required<readonly EntityId[]>();
  readonly className = input.required<string>();
  readonly oneLine = input(false, { transform: booleanAttribute });
  readonly maxRows = input(3);
  readonly showIcon = input(false, { transform: booleanAttribute });
  readonly showEntityDeleteButtons = input(false, { transform: booleanAttribute });
  readonly entityDeleted = output<EntityId>();

  protected readonly shown = computed(() => this.entityIds().slice(0, this.maxRows()));
}
