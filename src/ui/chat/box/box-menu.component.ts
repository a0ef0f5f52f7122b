import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, inject, input, linkedSignal, output, untracked } from '@angular/core';
import { TranslateService } from '../../../foundation/contract/texts';
import { DesktopShellFlags } from '../../../foundation/platform/shell';
import { NotificationService } from '../../notifications/contract/notifications';
import { AccessCheckerService } from '../../shell/contract/access-checker';
import { AppRef } from '../../shell/contract/layout';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import type { Conversation } from '../contract/message-box';
import type { UploadSource } from '../contract/upload';
import { type CreatePollSettings, createPollApp } from '../polls/create-poll-app';
import { taskPrefix } from '../service/special-text';
import type { OptionType } from './options';
import { takeScreenshot } from './screenshot';

/** What else than text can be put into a conversation. */
@Component({
  selector: 'box-menu',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, TooltipDirective, TranslatePipe],
  template: `
    <button
      #button
      type="button"
      class="btn btn-icon btn-quiet"
      [text-tooltip]="'messagebox.menu' | translate"
      [cdkMenuTriggerFor]="menu"
    >
      <i class="icon icon-plus" aria-hidden="true"></i>
    </button>
    <input #picker type="file" multiple hidden (change)="pick(picker)" />
    <ng-template #menu>
      <div class="popup menu" cdkMenu>
        <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="picker.click()">
          <i class="icon icon-attach" aria-hidden="true"></i>{{ 'messagebox.command.document' | translate }}
        </button>
        @if (hasScreenshots) {
          <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="takeScreenshot()">
            <i class="icon icon-screen" aria-hidden="true"></i>{{ 'messagebox.command.screenshot' | translate }}
          </button>
        }
        @if (hasVotes()) {
          <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="createPoll(button)">
            <i class="icon icon-poll" aria-hidden="true"></i>{{ 'messagebox.command.vote' | translate }}
          </button>
        }
        @if (hasTasks()) {
          <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="task.emit(taskPrefix)">
            <i class="icon icon-task" aria-hidden="true"></i>{{ 'messagebox.command.task' | translate }}
          </button>
        }
        @for (type of optionTypes(); track type.trigger) {
          @if (type.menu; as entry) {
            <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="option.emit(type)">
              <i class="icon" [class]="entry.iconCssClass" aria-hidden="true"></i>{{ entry.key | translate }}
            </button>
          }
        }
      </div>
    </ng-template>
  `,
})
export class BoxMenuComponent {
  readonly conversation = input.required<Conversation>();
  readonly optionTypes = input.required<readonly OptionType[]>();
  readonly files = output<UploadSource[]>();
  readonly option = output<OptionType>();
  readonly task = output<string>();

  private readonly app = inject(AppRef);
  private readonly features = inject(AccessCheckerService);
  private readonly texts = inject(TranslateService);
  private readonly notifications = inject(NotificationService);
  protected readonly hasScreenshots = DesktopShellFlags.desktopHost;
  protected readonly taskPrefix = taskPrefix;
  protected readonly hasVotes = computed(() => this.features.isEnabled('chatVotes'));
  protected readonly hasTasks = computed(() => this.features.isEnabled('chatTodoItems'));
  /** What was begun is still there when the popup opens again. */
  private readonly poll = linkedSignal<string, CreatePollSettings>({
    source: () => this.conversation().jid,
    computation: (targetJid) => ({ targetJid, groupChat: untracked(this.conversation).groupChat }),
  });

  protected pick(picker: HTMLInputElement): void {
    this.files.emit([...(picker.files ?? [])]);
    // The same file can be chosen once more.
    picker.value = '';
  }

  protected async takeScreenshot(): Promise<void> {
    try {
      const blob = await takeScreenshot(this.app.layoutManager);
      const name = `${this.texts.getTranslation('messagebox.command.screenshot')}.png`;
      if (blob) this.files.emit([{ blob, name }]);
    } catch (error) {
      this.notifications.publishError(error);
    }
  }

  protected createPoll(anchor: HTMLElement): void {
    void this.app.openAssociatePopup(anchor, 'poll', createPollApp, this.poll);
  }
}
