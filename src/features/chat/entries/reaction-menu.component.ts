import { A11yModule } from '@angular/cdk/a11y';
import { CdkConnectedOverlay, CdkOverlayOrigin } from '@angular/cdk/overlay';
import { Component, computed, inject, input, signal } from '@angular/core';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { JidHelper } from '#foundation/contract/jids';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { type ChatMessageData, doneReaction } from '../contract/chat-message';
import { emojiFinderApp, followPicked } from '../emoji/emoji-picker-app';
import { beginningOf } from '../shared/message-parts';
import { NamesPipe } from '../shared/names.pipe';
import { EntryActions } from './entry-actions';

/** Nobody looks at more, and each of them costs time. */
const mostShown = 50;
/** A family of four takes 25 characters; whatever is longer is none. */
const longestEmoji = 30;

/** How people reacted to a message or to one of its files; a click joins them, or tells who they are. */
@Component({
  selector: 'reaction-menu',
  imports: [
    A11yModule,
    CdkConnectedOverlay,
    CdkOverlayOrigin,
    NamesPipe,
    AvatarComponent,
    PopupAnchorDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  template: `
    @if (shown().length) {
      <div class="reactions">
        @for (one of shown(); track one.reaction + one.embedIndex) {
          <span class="chip" [class.tone-neutral]="!one.own">
            <button
              type="button"
              [attr.aria-label]="'timeline.controls.chat.reactWith' | translate: one.reaction"
              [attr.aria-pressed]="one.own"
              [disabled]="!mayWrite()"
              (click)="actions.reactWith(message(), one.reaction, one.embedIndex)"
            >
              {{ one.label }}
            </button>
            <button
              #origin="cdkOverlayOrigin"
              cdkOverlayOrigin
              type="button"
              [attr.aria-label]="one.reaction + ' ' + one.count"
              [attr.aria-expanded]="!!detailsAt()"
              [text-tooltip]="one.senders | names"
              (click)="detailsAt.set(origin)"
            >
              {{ one.count }}
            </button>
          </span>
        }
        @if (hiddenCount(); as count) { <span class="muted num">+{{ count }}</span> }
      </div>
    }
    @if (detailsAt(); as origin) {
      <ng-template
        cdkConnectedOverlay
        [cdkConnectedOverlayOrigin]="origin"
        [cdkConnectedOverlayOpen]="true"
        [cdkConnectedOverlayHasBackdrop]="true"
        cdkConnectedOverlayBackdropClass="cdk-overlay-transparent-backdrop"
        (backdropClick)="detailsAt.set(undefined)"
        (detach)="detailsAt.set(undefined)"
      >
        <div class="popup details" cdkTrapFocus cdkTrapFocusAutoCapture>
          <div class="line choices">
            @for (one of shown(); track $index) {
              <button
                type="button"
                class="btn btn-s"
                [attr.aria-label]="'timeline.controls.chat.reactWith' | translate: one.reaction"
                [attr.aria-pressed]="one.own"
                [disabled]="!mayWrite()"
                (click)="actions.reactWith(message(), one.reaction, one.embedIndex)"
              >
                {{ one.label }}
              </button>
            }
            @if (mayWrite()) {
              <button
                type="button"
                class="btn btn-icon btn-quiet btn-s"
                [text-tooltip]="'timeline.controls.chat.react' | translate"
                [clickPopup]="picker"
              >
                <i class="icon icon-plus" aria-hidden="true"></i>
              </button>
            }
          </div>
          <ul>
            @for (one of people(); track $index) {
              <li class="line">
                <avatar avatarSize="Tiny" [jid]="one.jid" />
                <span class="grow cut">{{ [one.jid] | names }}</span>{{ one.label }}
              </li>
            }
          </ul>
          <button type="button" class="btn btn-s btn-quiet" cdkFocusInitial (click)="detailsAt.set(undefined)">
            {{ 'generic.close' | translate }}
          </button>
        </div>
      </ng-template>
    }
  `,
  styles: `
    .chip { min-width: 2.5rem; padding: 0; gap: 0; }
    .chip > button { min-height: 1.5rem; padding: 0 var(--space-1); }
    .chip > :first-child { padding-inline-start: var(--space-2); }
    .chip > :last-child { padding-inline-end: var(--space-2); }
    .details { display: grid; gap: var(--space-3); width: 17rem; padding: var(--space-3); }
    .choices { flex-wrap: wrap; }
    ul { display: grid; gap: var(--space-2); max-height: 40vh; margin: 0; overflow-y: auto; list-style: none; }
  `,
})
export class ReactionMenuComponent {
  readonly message = input.required<ChatMessageData>();
  /** The files and links that stand here, by their place in the message; without one, the message itself. */
  readonly parts = input<readonly (number | undefined)[]>([undefined]);

  protected readonly actions = inject(EntryActions);
  protected readonly mayWrite = computed(() => this.actions.mayWrite(this.message()));
  /** Who has reacted stands beside the number that was clicked. */
  protected readonly detailsAt = signal<CdkOverlayOrigin | undefined>(undefined);
  protected readonly people = computed(() =>
    this.shown().flatMap(({ label, senders }) => senders.map((jid) => ({ jid, label }))),
  );
  private readonly given = computed(() => {
    const { chatMessageReactions = [], todo } = this.message();
    return chatMessageReactions
      .filter(({ embedIndex }) => this.parts().includes(embedIndex))
      .filter(({ reaction }) => !todo || reaction !== doneReaction);
  });
  protected readonly hiddenCount = computed(() => Math.max(0, this.given().length - mostShown));
  protected readonly shown = computed(() =>
    this.given()
      .slice(0, mostShown)
      .map(({ reaction = '', embedIndex, senders = [], senderCount }) => ({
        reaction,
        label: beginningOf(reaction, longestEmoji),
        embedIndex,
        senders: senders as readonly string[],
        count: senderCount || senders.length,
        own: senders.some((jid) => JidHelper.bareJidEquals(jid, this.actions.ownJid)),
      })),
  );

  protected readonly picker: PopupSettings = {
    info: () => ({ type: emojiFinderApp, settings: { reaction: true } }),
    onCreate: (popup) =>
      followPicked(popup, (emoji) => {
        this.detailsAt.set(undefined);
        void this.actions.reactWith(this.message(), emoji, this.parts()[0]);
      }),
  };
}
