import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, Injector, inject, runInInjectionContext } from '@angular/core';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { EntityAction } from '../contract/entity-screen';
import { FormState } from '../contract/form-state';
import { FormStateDirective } from '../fields/form-state.directive';
import { entityActionApp } from './action-app';
import { ActionRuns } from './action-runs';
import { EntityScreenContext } from './screen-context';

/** What the server can do with the entities of the form, besides keeping them. */
@Component({
  selector: 'entity-actions',
  host: { class: 'line' },
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, TooltipDirective, TranslatePipe],
  template: `
    @for (action of next(); track action.labelKey) {
      <button #own class="btn btn-quiet" type="button" [disabled]="runs.isRunning()" (click)="choose(action, own)">
        {{ textOf(action.labelKey) }}
      </button>
    }
    @if (others().length) {
      <button
        #button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="'form.actions' | translate"
        [attr.aria-busy]="runs.isRunning()"
        [disabled]="runs.isRunning()"
        [cdkMenuTriggerFor]="menu"
      >
        <i class="icon icon-more" aria-hidden="true"></i>
      </button>
      <ng-template #menu>
        <div class="popup menu" cdkMenu>
          @for (action of others(); track action.labelKey) {
            <button
              class="menu-item"
              type="button"
              cdkMenuItem
              [text-tooltip]="textOf(action.labelDescriptionKey)"
              (cdkMenuItemTriggered)="choose(action, button)"
            >
              @if (hasIcons()) {
                <i [class]="'icon ' + action.iconCssClass" [class.blank]="!action.iconCssClass" aria-hidden="true"></i>
              }
              {{ textOf(action.labelKey) }}
            </button>
          }
        </div>
      </ng-template>
    }
  `,
  styles: '.blank { visibility: hidden; }',
})
export class EntityActionsComponent {
  private readonly context = inject(EntityScreenContext);
  private readonly injector = inject(Injector);
  protected readonly runs = inject(ActionRuns);
  private readonly form = inject(FormStateDirective).state;
  private readonly actions = computed(() => {
    const { actions = [] } = this.context.screen;
    const all = typeof actions === 'function' ? actions(this.form()) : actions;
    const isOffered = ({ right, visible }: EntityAction) =>
      (!right || this.context.hasRight(right)) && (visible?.(this.form()) ?? true);
    return runInInjectionContext(this.injector, () => all.filter(isOffered));
  });

  protected readonly next = computed(() => this.actions().filter(({ isNext }) => isNext?.(this.form())));
  protected readonly others = computed(() =>
    this.actions().filter((action) => !this.next().includes(action)),
  );
  protected readonly hasIcons = computed(() => this.others().some(({ iconCssClass }) => iconCssClass));

  /** Several entities are never changed without a question. */
  protected async choose(action: EntityAction, anchor: HTMLElement): Promise<void> {
    const { app, screen, settings } = this.context;
    const ids = settings().selectedIds ?? [];
    // What is shown may change while somebody thinks about it.
    const form = new FormState(this.form().content());
    const start = (values: object) => void this.runs.start(action, ids, form, values);
    if (!action.fields && !action.confirmKey && ids.length < 2) return start({});
    const tried = this.runs.triedWith(action);
    const popup = await app.openAssociatePopup(anchor, 'action', entityActionApp);
    popup?.instance.show({ action, className: screen.entityName, ids, form, tried, start });
  }

  protected textOf(key: string | undefined): string {
    return key ? this.context.words.texts.getTranslationIfExists(key) : '';
  }
}
