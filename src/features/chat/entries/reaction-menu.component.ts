import { A11yModule } from '@angular/cdk/a11y';
import { CdkConnectedOverlay, CdkOverlayOrigin } from '@angular/cdk/overlay';
import { Component, computed, inject, input, signal } from '@angular/core';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { JidHelper } from '#foundation/contract/jids';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { type ChatMessageData, doneReaction } from '../contract/chat-message';
import { NamesPipe } from '../shared/names.pipe';
import { EntryActions } from './entry-actions';

/** How people reacted to a message or to one of its files; a click joins them, or tells who they are. */
@Component({
  selector: 'reaction-menu',
  imports: [
    A11yModule,
    CdkConnectedOverlay,
    CdkOverlayOrigin,
    NamesPipe,
    AvatarComponent,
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
              (click)="actions.reactWith(message(), one.reaction, one.embedIndex)"
            >
              {{ one.reaction }}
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
        <ul class="popup people" cdkTrapFocus cdkTrapFocusAutoCapture>
          @for (one of people(); track $index) {
            <li class="line">
              <avatar avatarSize="Tiny" [jid]="one.jid" />
              <span class="grow cut">{{ [one.jid] | names }}</span>{{ one.reaction }}
            </li>
          }
          <li class="line">
            <button type="button" class="btn btn-s btn-quiet push" cdkFocusInitial (click)="detailsAt.set(undefined)">
              {{ 'generic.close' | translate }}
            </button>
          </li>
        </ul>
      </ng-template>
    }
  `,
  styles: `
    .chip { min-width: 2.5rem; padding: 0; gap: 0; }
    .chip > button { min-height: 1.5rem; padding: 0 var(--space-1); }
    .chip > :first-child { padding-inline-start: var(--space-2); }
    .chip > :last-child { padding-inline-end: var(--space-2); }
    .people { display: grid; gap: var(--space-2); min-width: 13rem; padding: var(--space-3); }
  `,
})
export class ReactionMenuComponent {
  readonly message = input.required<ChatMessageData>();
  /** The files and links that stand here, by their place in the message; without one, the message itself. */
  readonly parts = input<readonly (number | undefined)[]>([undefined]);

  protected readonly actions = inject(EntryActions);
  /** Who has reacted stands beside the number that was clicked. */
  protected readonly detailsAt = signal<CdkOverlayOrigin | undefined>(undefined);
  protected readonly people = computed(() =>
    this.shown().flatMap(({ reaction, senders }) => senders.map((jid) => ({ jid, reaction }))),
  );
  protected readonly shown = computed(() => {
    const { chatMessageReactions = [], todo } = this.message();
    return chatMessageReactions
      .filter(({ embedIndex }) => this.parts().includes(embedIndex))
      .filter(({ reaction }) => !todo || reaction !== doneReaction)
      .map(({ reaction = '', embedIndex, senders = [], senderCount }) => ({
        reaction,
        embedIndex,
        senders: senders as readonly string[],
        count: senderCount || senders.length,
        own: senders.some((jid) => JidHelper.bareJidEquals(jid, this.actions.ownJid)),
      }));
  });
}
