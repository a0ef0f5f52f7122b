import { Component, computed, inject, input, output, signal } from '@angular/core';
import { RoomService } from '#features/chat/contract/rooms';
import { PresenceService } from '#features/people/contract/presence';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { detailOf } from '#features/people/shared/find-people';
import { afterPause } from '#features/people/shared/search-as-typed';
import { latestOf } from '#ui/frame/contract/signals';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TranslatePipe } from '#ui/widgets/translate';

const mostTargets = 8;

export interface ShareTarget {
  readonly jid: string;
  readonly name: string;
  readonly detail?: string;
  readonly room: boolean;
}

/** Finds the chat that is to get something, and asks before it does. */
@Component({
  selector: 'share-target-search',
  imports: [AvatarComponent, KeyListDirective, KeyListItemDirective, GenericSearchComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    @if (selected(); as target) {
      <p>{{ 'app.shareWith.doShare' | translate: target.name }}</p>
      <div class="line">
        <button class="btn" type="button" (click)="selected.set(undefined)">{{ 'generic.cancel' | translate }}</button>
        <button class="btn btn-solid push" type="button" [disabled]="disabled()" (click)="contactSelected.emit(target)">
          {{ 'generic.send' | translate }}
        </button>
      </div>
    } @else {
      <generic-search [searchText]="term()" [loading]="searched() !== words()" [results]="results" (searchChanged)="term.set($event)" />
      <div ui-key-list #results="ui-key-list">
        @for (target of shareTargets(); track target.jid) {
          <div class="row">
            @if (target.room) {
              <i class="icon icon-room" aria-hidden="true"></i>
            } @else {
              <avatar [jid]="target.jid" [name]="target.name" />
            }
            <button class="row-main" type="button" ui-key-item (click)="selected.set(target)">
              <span class="row-name">{{ target.name }}</span>
              @if (target.detail) { <small>{{ target.detail }}</small> }
            </button>
          </div>
        } @empty {
          <p class="muted">{{ 'generic.noResults' | translate }}</p>
        }
      </div>
    }
  `,
})
export class ShareTargetSearchComponent {
  /** There is nothing to send, or it is on its way already. */
  readonly disabled = input(false);
  readonly contactSelected = output<ShareTarget>();

  protected readonly selected = signal<ShareTarget | undefined>(undefined);
  protected readonly term = signal('');
  protected readonly words = computed(() => this.term().trim());
  protected readonly searched = afterPause(this.words);
  private readonly search = computed(() => ({ searchTerm: this.searched(), maxResults: mostTargets }));
  private readonly presences = inject(PresenceService);
  private readonly rooms = inject(RoomService);
  private readonly foundPersons = latestOf(() => this.presences.observePresenceList(0, this.search()));
  private readonly foundRooms = latestOf(() =>
    this.rooms.observePresenceList(0, this.search().searchTerm, mostTargets),
  );
  protected readonly shareTargets = computed<readonly ShareTarget[]>(() => [
    ...(this.foundPersons()?.presences ?? []).flatMap((person) =>
      person.jid ? { jid: person.jid, name: person.displayName, detail: detailOf(person), room: false } : [],
    ),
    ...(this.foundRooms()?.presences ?? []).map(({ jid, name }) => ({ jid, name, room: true })),
  ]);
}
