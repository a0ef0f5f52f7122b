import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, inject, output, signal } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { NotificationService } from '../../notifications/contract/notifications';
import { DialogService } from '../../widgets/dialog';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import type { ActionError, EntityAction } from '../contract/entity-screen';
import { FormStateDirective } from '../fields/form-state.directive';
import { EntityScreenContext } from './screen-context';

const log = getLogger('EntityActions');

export interface ActionOutcome {
  readonly action: string;
  /** One line for each entity with which it did not work. */
  readonly errors: readonly string[];
}

/** What the server can do with the entities of the form, besides keeping them. */
@Component({
  selector: 'entity-actions',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, TooltipDirective, TranslatePipe],
  template: `
    @if (actions().length) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="'form.actions' | translate"
        [attr.aria-busy]="running()"
        [disabled]="running()"
        [cdkMenuTriggerFor]="menu"
      >
        <i class="icon icon-more" aria-hidden="true"></i>
      </button>
    }
    <ng-template #menu>
      <div class="popup menu" cdkMenu>
        @for (action of actions(); track action.labelKey) {
          <button class="menu-item" type="button" cdkMenuItem (cdkMenuItemTriggered)="start(action)">
            @if (action.iconCssClass; as icon) { <i [class]="'icon ' + icon" aria-hidden="true"></i> }
            {{ action.labelKey | translate }}
          </button>
        }
      </div>
    </ng-template>
  `,
})
export class EntityActionsComponent {
  readonly done = output<ActionOutcome>();

  private readonly context = inject(EntityScreenContext);
  private readonly dialogs = inject(DialogService);
  private readonly notifications = inject(NotificationService);
  private readonly form = inject(FormStateDirective).state;
  protected readonly running = signal(false);
  protected readonly actions = computed(() =>
    (this.context.screen.actions ?? []).filter(
      ({ right, visible }) => (!right || this.context.hasRight(right)) && (visible?.(this.form()) ?? true),
    ),
  );

  protected async start(action: EntityAction): Promise<void> {
    if (this.running() || !(await this.mayStart(action))) return;
    this.running.set(true);
    try {
      const ids = this.context.settings().selectedIds ?? [];
      const errors = await action.run(this.context.api, ids, this.form());
      this.done.emit({ action: action.labelKey, errors: errors.map((error) => this.lineFor(error)) });
    } catch (error) {
      log.reason(action.labelKey, error)();
      this.notifications.publishError(error, { key: action.labelKey });
    } finally {
      this.running.set(false);
    }
  }

  private async mayStart({ confirmKey, labelKey }: EntityAction): Promise<boolean> {
    const { texts } = this.context.words;
    if (!confirmKey) return true;
    const action = texts.getTranslation(labelKey);
    const cancel = texts.getTranslation('generic.cancel');
    return this.dialogs.ask({
      title: action,
      text: texts.getTranslation(confirmKey),
      confirm: action,
      cancel,
    });
  }

  private lineFor({ id, messageKey }: ActionError): string {
    const { displays, texts } = this.context.words;
    const message = texts.getTranslationIfExists(messageKey);
    if (id === undefined) return message;
    return `${displays?.get(this.context.screen.entityName, id)?.fullDisplay ?? id}: ${message}`;
  }
}
