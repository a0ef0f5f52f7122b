import { Component, computed, inject, input, model, signal } from '@angular/core';
import { toggled } from '#foundation/contract/helpers';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { groupNameOf, groupTexts } from './contract/groups';
import { PresenceService } from './contract/presence';

/** In which groups of the presence list somebody stands, or of another list; a new one is typed. */
@Component({
  selector: 'choose-groups',
  imports: [TranslatePipe],
  host: { class: 'field' },
  template: `
    <span class="label">{{ 'generic.groups' | translate }}</span>
    <div class="line">
      @for (name of names(); track name) {
        <button class="btn btn-s" type="button" [attr.aria-pressed]="groups().includes(name)" (click)="toggle(name)">
          {{ name }}
        </button>
      }
    </div>
    <input
      #field
      class="input"
      maxlength="128"
      [placeholder]="'people.group.new' | translate"
      [attr.aria-label]="'people.group.new' | translate"
      (keydown.enter)="add($event, field)"
      (blur)="add($event, field)"
    />
  `,
  styles: '.line { flex-wrap: wrap; }',
})
export class ChooseGroupsComponent {
  readonly groups = model<readonly string[]>([]);
  /** Without them, those of the presence list. */
  readonly known = input<readonly string[]>();

  private readonly list = dataEventToSignal(inject(PresenceService).onPresenceContactList);
  private readonly added = signal<readonly string[]>([]);
  /** Nobody chooses to be one of the others, or to ask for an answer. */
  protected readonly names = computed(() => {
    const known = this.known() ?? this.list()?.groups.map(({ name }) => name) ?? [];
    return [...new Set([...known, ...this.groups(), ...this.added()])].filter(
      (name) => !groupTexts.has(name),
    );
  });

  protected toggle(name: string): void {
    this.groups.update((groups) => toggled(groups, name));
  }

  protected add(event: Event, field: HTMLInputElement): void {
    const name = groupNameOf(field.value.trim());
    if (!name) return;
    event.preventDefault();
    field.value = '';
    this.added.update((added) => [...added, name]);
    this.groups.update((groups) => [...new Set([...groups, name])]);
  }
}
