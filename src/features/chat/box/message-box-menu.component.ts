import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import type { UploadSource } from '#ui/frame/contract/upload';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { Conversation } from '../contract/message-box';
import { type CreatePollSettings, createPollApp } from '../polls/create-poll-app';
import { taskPrefix } from '../service/special-text';
import type { MessageBoxOptionType } from './options';
import { takeScreenshot } from './screenshot';

interface MessageBoxMenuEntry {
  readonly translationKey: string;
  readonly iconCssClass: string;
  readonly run: () => void;
}

/** What else than text can be put into a conversation. */
@Component({
  selector: 'message-box-menu',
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
        @for (entry of entries(); track entry.translationKey) {
          <button type="button" class="menu-item" cdkMenuItem (cdkMenuItemTriggered)="runNext(entry)">
            <i class="icon" [class]="entry.iconCssClass" aria-hidden="true"></i>{{ entry.translationKey | translate }}
          </button>
        }
      </div>
    </ng-template>
  `,
})
export class MessageBoxMenuComponent {
  readonly conversation = input.required<Conversation>();
  readonly optionTypes = input.required<readonly MessageBoxOptionType[]>();
  readonly files = output<UploadSource[]>();
  readonly option = output<MessageBoxOptionType>();
  readonly task = output<string>();
  /** The operating system shows its emojis, and types them wherever the cursor is. */
  readonly systemEmojis = output();

  private readonly app = inject(AppRef);
  private readonly features = inject(AccessCheckerService);
  private readonly texts = inject(TranslateService);
  private readonly notifications = inject(NotificationService);
  private readonly button = viewChild.required<ElementRef<HTMLElement>>('button');
  private readonly picker = viewChild.required<ElementRef<HTMLInputElement>>('picker');
  private readonly hasSystemEmojis = DesktopShellFlags.desktopHost && !DesktopShellFlags.desktopHostLinux;

  /** In a room, people come first and last; what goes into the message stands between them. */
  protected readonly entries = computed((): readonly MessageBoxMenuEntry[] => {
    const entry = (name: string, iconCssClass: string, run: () => void) => ({
      translationKey: `messagebox.command.${name}`,
      iconCssClass,
      run,
    });
    const [first, ...others] = this.optionTypes().flatMap((type) =>
      type.menu
        ? {
            translationKey: type.menu.key,
            iconCssClass: type.menu.iconCssClass,
            run: () => this.option.emit(type),
          }
        : [],
    );
    const document = entry('document', 'icon-attach', () => this.picker().nativeElement.click());
    return [
      first ?? document,
      ...(this.features.isEnabled('chatTodoItems')
        ? [entry('task', 'icon-task', () => this.task.emit(taskPrefix))]
        : []),
      ...(this.features.isEnabled('chatVotes') ? [entry('vote', 'icon-poll', () => this.createPoll())] : []),
      ...(DesktopShellFlags.desktopHost
        ? [entry('screenshot', 'icon-screen', () => void this.takeScreenshot())]
        : []),
      ...(first ? [document] : []),
      ...(this.hasSystemEmojis ? [entry('systemEmojis', 'icon-emoji', () => this.systemEmojis.emit())] : []),
      ...others,
    ];
  });

  private readonly jid = computed(() => this.conversation().jid);
  /** What was begun is still there when the popup opens again. */
  private readonly poll = linkedSignal<string, CreatePollSettings>({
    source: this.jid,
    computation: (targetJid) => ({ targetJid, groupChat: untracked(this.conversation).groupChat }),
  });

  /** The menu still gives the keyboard to its button, from which most entries take it to the text. */
  protected runNext({ run }: MessageBoxMenuEntry): void {
    queueMicrotask(run);
  }

  protected pick(picker: HTMLInputElement): void {
    this.files.emit([...(picker.files ?? [])]);
    // The same file can be chosen once more.
    picker.value = '';
  }

  private async takeScreenshot(): Promise<void> {
    try {
      const blob = await takeScreenshot(this.app.layoutManager);
      const name = `${this.texts.getTranslation('messagebox.command.screenshot')}.png`;
      if (blob) this.files.emit([{ blob, name }]);
    } catch (error) {
      this.notifications.publishError(error);
    }
  }

  private createPoll(): void {
    void this.app.openAssociatePopup(this.button().nativeElement, 'poll', createPollApp, this.poll);
  }
}
