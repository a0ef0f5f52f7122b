import { CdkMenu, CdkMenuTrigger } from '@angular/cdk/menu';
import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { fold, searchable } from '#foundation/search';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { EntityDisplayComponent } from './entity-display.component';

/** The names of several entities; where they are too many, all of them open on a click. */
@Component({
  selector: 'entity-list-display',
  imports: [
    CdkMenu,
    CdkMenuTrigger,
    EntityDisplayComponent,
    NgTemplateOutlet,
    GenericSearchComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { '[class]': "oneLine() ? 'line' : 'stack'" },
  template: `
    @for (id of shown(); track id) {
      <ng-container [ngTemplateOutlet]="entry" [ngTemplateOutletContext]="{ $implicit: id }" />
    }
    @if (entityIds().length > shown().length) {
      <button
        class="link"
        type="button"
        [cdkMenuTriggerFor]="all"
        (cdkMenuClosed)="searchTerm.set('')"
      >
        {{ 'entity.list.display.showAll' | translate: entityIds().length }}
      </button>
    }
    <ng-template #entry let-id>
      <span class="line">
        <entity-display class="grow" [className]="className()" [id]="id" [showIcon]="showIcon()" />
        @if (showEntityDeleteButtons()) {
          <button
            class="btn btn-icon btn-quiet btn-s"
            type="button"
            [text-tooltip]="'entity-list-display.x-button-label' | translate"
            (click)="entityDeleted.emit(id)"
          >
            <i class="icon icon-close" aria-hidden="true"></i>
          </button>
        }
      </span>
    </ng-template>
    <ng-template #all>
      <div class="popup menu" cdkMenu>
        <generic-search [searchText]="searchTerm()" (searchChanged)="searchTerm.set($event)" />
        @for (id of found(); track id) {
          <ng-container [ngTemplateOutlet]="entry" [ngTemplateOutletContext]="{ $implicit: id }" />
        } @empty {
          <p class="muted">{{ 'generic.noResults' | translate }}</p>
        }
      </div>
    </ng-template>
  `,
  styles: `
    :host { --gap: var(--space-1); }
    .menu { display: grid; gap: var(--space-1); max-height: 20rem; overflow: auto; padding: var(--space-2); }
    .menu > :is(.line, p) { padding-inline: var(--space-2); }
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

  private readonly displays = inject(EntityDisplayService, { optional: true });
  protected readonly shown = computed(() => this.entityIds().slice(0, this.maxRows()));
  protected readonly searchTerm = signal('');
  private readonly search = viewChild(GenericSearchComponent);
  protected readonly found = computed(() => {
    const wanted = fold(this.searchTerm().trim());
    if (!wanted) return this.entityIds();
    const nameOf = (id: EntityId) => this.displays?.get(this.className(), id)?.fullDisplay ?? '';
    return this.entityIds().filter((id) => searchable(nameOf(id)).includes(wanted));
  });

  constructor() {
    // Whoever opens a long list is looking for somebody.
    afterRenderEffect(() => this.search()?.focus());
  }
}
