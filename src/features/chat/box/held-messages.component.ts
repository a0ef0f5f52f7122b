import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { JidHelper } from '#foundation/contract/jids';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { type HeldMessage, HeldMessages } from '../outbox/held-messages';
import type { Composition } from './composition';
import { fromHtml, toVisibleText } from './schema';

/** What was sent in a conversation and waits for its files; until they are there, it can be taken back into the box. */
@Component({
  selector: 'held-messages',
  imports: [TooltipDirective, TranslatePipe],
  host: { style: 'display: contents' },
  template: `
    @for (message of messages(); track message.id) {
      <div class="bar">
        <i class="icon icon-clock muted" aria-hidden="true"></i>
        <div class="grow">
          <p class="quote" role="status"><b>{{ 'messagebox.held' | translate }}</b> {{ textOf(message) }}</p>
          <ul class="files">
            @for (file of filesOf(message); track $index) {
              <li class="file">
                <i class="icon icon-file muted" aria-hidden="true"></i>
                <span class="cut" [title]="file.name">{{ file.name }}</span>
                @if (file.state === 'InProgress') {
                  <progress [value]="file.bytes" [max]="file.size || 1" [attr.aria-label]="file.name"></progress>
                }
              </li>
            }
          </ul>
        </div>
        <button
          type="button"
          class="btn btn-icon btn-quiet"
          [disabled]="editing()"
          [text-tooltip]="'messagebox.takeBack' | translate"
          (click)="takeBack(message)"
        >
          <i class="icon icon-edit" aria-hidden="true"></i>
        </button>
      </div>
    }
  `,
})
export class HeldMessagesComponent {
  readonly jid = input.required<string>();
  readonly composition = input.required<Composition>();

  private readonly app = inject(AppRef);
  private readonly heldMessages = inject(HeldMessages);
  private readonly all = dataEventToSignal(this.heldMessages.waiting, { initialValue: [] });
  protected readonly messages = computed(() =>
    this.all().filter(({ message }) => JidHelper.bareJidEquals(message.receiverUri, this.jid())),
  );
  protected readonly editing = computed(() => !!this.composition().draft().updateFor);
  protected readonly textOf = ({ draft }: HeldMessage) =>
    toVisibleText(fromHtml(draft.editorInnerHTML ?? ''));
  protected readonly filesOf = (held: HeldMessage) => [
    ...held.draft.uploadedFiles,
    ...this.heldMessages.uploadsOf(held).map(({ status }) => status()),
  ];

  constructor() {
    effect(() => {
      const failed = this.app.layoutInfo().visible && this.messages().find(({ state }) => state === 'Failed');
      if (failed && !this.editing()) untracked(() => this.takeBack(failed));
    });
  }

  /** The user wants to go on writing, or a file is missing. */
  protected takeBack(held: HeldMessage): void {
    const { draft } = held;
    const doc = fromHtml(draft.editorInnerHTML ?? '');
    this.composition().putBack({ draft, doc, files: this.heldMessages.takeBack(held) });
  }
}
