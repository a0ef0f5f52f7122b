import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, Injector, inject, output, runInInjectionContext, signal } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { NotificationService } from '#ui/frame/contract/notifications';
import { DialogService } from '#ui/widgets/dialog';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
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
          <button
            class="menu-item"
            type="button"
            cdkMenuItem
            [text-tooltip]="textOf(action.labelDescriptionKey)"
            (cdkMenuItemTriggered)="choose(action)"
          >
            @if (hasIcons()) {
              <i [class]="'icon ' + action.iconCssClass" [class.blank]="!action.iconCssClass" aria-hidden="true"></i>
            }
            {{ textOf(action.labelKey) }}
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: '.blank { visibility: hidden; }',
})
export class EntityActionsComponent {
  readonly done = output<ActionOutcome>();
  /** The action can't start before its fields are filled in. */
  readonly asks = output<EntityAction>();

  private readonly context = inject(EntityScreenContext);
  private readonly injector = inject(Injector);
  private readonly dialogs = inject(DialogService);
  private readonly notifications = inject(NotificationService);
  private readonly form = inject(FormStateDirective).state;
  protected readonly running = signal(false);
  protected readonly actions = computed(() => {
    const { actions = [] } = this.context.screen;
    const all = typeof actions === 'function' ? actions(this.form()) : actions;
    const isOffered = ({ right, visible }: EntityAction) =>
      (!right || this.context.hasRight(right)) && (visible?.(this.form()) ?? true);
    return runInInjectionContext(this.injector, () => all.filter(isOffered));
  });

  protected readonly hasIcons = computed(() => this.actions().some(({ iconCssClass }) => iconCssClass));

  protected choose(action: EntityAction): void {
    if (action.fields) this.asks.emit(action);
    else void this.start(action);
  }

  async start(action: EntityAction, values: object = {}): Promise<void> {
    if (this.running() || !(await this.mayStart(action))) return;
    this.running.set(true);
    try {
      const ids = this.context.settings().selectedIds ?? [];
      const errors = await runInInjectionContext(this.injector, () =>
        action.run(this.context.api, ids, this.form(), values),
      );
      this.done.emit({
        action: this.textOf(action.labelKey),
        errors: errors.map((error) => this.lineFor(error)),
      });
    } catch (error) {
      log.reason(action.labelKey, error)();
      this.notifications.publishError(error, { key: action.labelKey });
    } finally {
      this.running.set(false);
    }
  }

  protected textOf(key: string | undefined): string {
    return key ? this.context.words.texts.getTranslationIfExists(key) : '';
  }

  private async mayStart(action: EntityAction): Promise<boolean> {
    const { texts } = this.context.words;
    if (!action.confirmKey) return true;
    const confirm = this.textOf(action.labelKey);
    const cancel = texts.getTranslation('generic.cancel');
    return this.dialogs.ask({
      title: confirm,
      text: texts.getTranslationIfExists(action.confirmKey),
      confirm,
      cancel,
    });
  }

  private lineFor({ id, messageKey, subject }: ActionError): string {
    const { displays, texts } = this.context.words;
    const message = texts.getTranslationIfExists(messageKey);
    if (id === undefined) return subject ? `${subject}: ${message}` : message;
    return `${displays?.get(this.context.screen.entityName, id)?.fullDisplay ?? id}: ${message}`;
  }
}
