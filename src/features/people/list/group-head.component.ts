import { Component, input, output } from '@angular/core';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { FoldComponent } from '#ui/widgets/fold';
import { KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { groupEditorApp } from '../contract/apps';
import { GroupNamePipe } from '../group-name';
import type { GroupRow } from './presence-rows';

/** The name of a group, which folds and unfolds it, and the way to change the group. */
@Component({
  selector: 'presence-group-head',
  imports: [FoldComponent, GroupNamePipe, KeyListItemDirective, PopupAnchorDirective, TranslatePipe],
  template: `
    <button type="button" ui-fold ui-key-item [open]="group().open" (click)="toggled.emit()">
      @if (group().favourite) {
        <i class="icon icon-star" role="img" [attr.aria-label]="'people.group.favourite' | translate"></i>
      }
      <span class="cut" [title]="group().name | groupName" [hoverPopup]="hoverEditor">{{ group().name | groupName }}</span>
      <span class="push num">{{ 'people.group.available' | translate: group().available : group().total }}</span>
    </button>
    <button
      type="button"
      class="btn btn-icon btn-quiet btn-s edit"
      [attr.aria-label]="'people.group' | translate: (group().name | groupName)"
      [clickPopup]="editor"
    >
      <i class="icon icon-more" aria-hidden="true"></i>
    </button>
  `,
  styles: `
    :host { position: relative; display: flex; }
    .group-head { flex: 1; min-width: 0; }
    @media (hover: none) {
      button.edit { min-height: 0; padding-block: var(--space-3) var(--space-1); }
    }
    /* Takes the place of the count while somebody points at the group. */
    @media (hover: hover) {
      .edit { position: absolute; inset: auto var(--space-1) 0 auto; opacity: 0; }
      /* No finger presses what only comes up below it. */
      :host(:hover) .edit { animation: arrive 0.1s; }
      :host(:hover) .edit, .edit:focus-visible, .edit[aria-expanded='true'] { opacity: 1; }
      :host(:hover) .num, :host(:has(.edit:is(:focus-visible, [aria-expanded='true']))) .num { opacity: 0; }
    }
  `,
})
export class PresenceGroupHeadComponent {
  readonly group = input.required<GroupRow>();
  readonly toggled = output();

  protected readonly editor = {
    info: () => ({ type: groupEditorApp, settings: { name: this.group().name } }),
  };
  protected readonly hoverEditor = { ...this.editor, disableClick: true };
}
