import { Component, computed, effect, input } from '@angular/core';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { RoomAvatarComponent } from '#features/people/shared/room-avatar.component';
import { IdGenerator } from '#foundation/contract/formats';
import type { AppRef, TitleInfo } from '#ui/frame/contract/layout';
import { TranslateTitlePipe } from '#ui/frame/shared/translate-title';
import { CountPipe } from '#ui/widgets/count';
import { TranslatePipe } from '#ui/widgets/translate';

/** Rooms have pictures of another kind than people. */
export const isRoom = (title: TitleInfo | undefined) => title?.iconCssClass === 'icon-room';

/** An app's name with its marks, the same in every bar and list. */
@Component({
  selector: 'app-label',
  imports: [CountPipe, AvatarComponent, RoomAvatarComponent, TranslatePipe, TranslateTitlePipe],
  host: { class: 'line' },
  template: `
    @let title = app().titleInfo() | translateTitle;
    @if (icon() && app().titleInfo()?.jid; as jid) {
      @if (isRoom(app().titleInfo())) {
        <room-avatar [jid]="jid" size="s" />
      } @else {
        <avatar #face [title]="face.words()" [jid]="jid" avatarSize="Tiny" showIndicator />
      }
    } @else if (icon() && app().titleInfo()?.iconCssClass; as icon) {
      <i [class]="'icon ' + icon" aria-hidden="true"></i>
    }
    <span class="cut" [id]="id" [title]="title">{{ title }}</span>
    @if (marks().edited) {
      <span role="img" [attr.aria-label]="'app.edited' | translate">*</span>
    }
    @if (counts() && marks().notificationCount; as count) {
      <span class="count" [title]="marks().notificationDesc ?? ''" (click)="clickCount($event)">{{ count | count }}</span>
    }
  `,
  styles: `
    /* Between many buttons, the name matters more. */
    @container app-name (width < 9rem) { .icon, room-avatar { display: none !important; } }
  `,
})
export class AppLabelComponent {
  readonly app = input.required<AppRef>();
  readonly icon = input(true);
  readonly counts = input(true);
  /** What the app is to screen readers, which find its name here. */
  readonly names = input<'main' | 'region' | 'dialog'>();

  protected readonly id = `app-label-${IdGenerator.createId()}`;
  protected readonly isRoom = isRoom;
  protected readonly marks = computed(() => this.app().notificationInfo());

  constructor() {
    effect((onCleanup) => {
      const role = this.names();
      const element = this.app().elementRef.nativeElement;
      if (!role) return;
      element.role = role;
      element.setAttribute('aria-labelledby', this.id);
      onCleanup(() => {
        // Where the app went, another label may name it already.
        if (element.getAttribute('aria-labelledby') !== this.id) return;
        element.role = null;
        element.removeAttribute('aria-labelledby');
      });
    });
  }

  protected clickCount(event: Event): void {
    const act = this.marks().onNotificationCountClicked;
    if (!act) return;
    event.stopPropagation();
    act();
  }
}
