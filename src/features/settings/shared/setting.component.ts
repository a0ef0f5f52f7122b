import { Component, computed, InjectionToken, inject, input } from '@angular/core';
import type { NotificationText } from '#ui/frame/contract/notification';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SectionId, SettingsStorageLocation } from '../contract/sections';

/** Where the settings of the section around it are kept. */
export const SECTION_STORAGE = new InjectionToken<SettingsStorageLocation | undefined>('SECTION_STORAGE');

/** The section around a component that serves several. */
export const SECTION_ID = new InjectionToken<SectionId>('SECTION_ID');

const storageIcons: Readonly<Record<SettingsStorageLocation, string>> = {
  Profile: 'icon-profile',
  Local: 'icon-laptop',
  Server: 'icon-cloud',
  User: 'icon-cloud',
  Route: 'icon-route',
};

/** Where a change lands: a sign, and the key of its text. */
export const storageOf = (location: SettingsStorageLocation | undefined) =>
  location && {
    storageIcon: storageIcons[location],
    storageKey: `storage-location.${location.toLowerCase()}`,
  };

/** What a setting does, and where a change lands. */
@Component({
  selector: 'setting-name',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <ng-content />
    @if (more(); as open) {
      <button class="row-name link" type="button" (click)="open()">{{ label() | translate }}</button>
    } @else {
      <span class="row-name">{{ text() ?? (label() | translate) }}</span>
    }
    @if (changed()) {
      <i class="changed" role="img" [text-tooltip]="'settings.changed' | translate"></i>
    }
    @if (place(); as place) {
      <i [class]="'icon muted ' + place.storageIcon" role="img" [text-tooltip]="place.storageKey | translate"></i>
    }
    <span class="spinner" aria-hidden="true"></span>
    @if (note() || hint()) {
      <small>{{ note() ?? (hint() ?? '' | translate) }}</small>
    }
    @if (problem(); as problem) {
      <small class="problem" role="alert">{{ problem.msg ?? (problem.key ?? '' | translate: problem.args) }}</small>
    }
  `,
  styles: `
    .icon, .spinner { --icon: 0.875rem; margin-inline-start: var(--space-1); }
    .row-name { white-space: normal; }
    .changed {
      display: inline-block;
      width: 0.5rem;
      height: 0.5rem;
      margin-inline-start: var(--space-1);
      border-radius: 50%;
      background: var(--accent);
    }
    .problem { color: var(--danger); }
  `,
})
export class SettingNameComponent {
  /** Keys of texts. */
  readonly label = input('');
  readonly hint = input<string>();
  /** In place of the two, such as the name of a device. */
  readonly text = input<string>();
  readonly note = input<string>();
  readonly storage = input<SettingsStorageLocation>();
  /** From what is usual. */
  readonly changed = input(false);
  readonly problem = input<NotificationText>();
  /** Leads to all that belongs to it, where only the setting itself is shown. */
  readonly more = input<() => void>();

  private readonly ofSection = inject(SECTION_STORAGE, { optional: true });
  /** The headline says it for all others. */
  protected readonly place = computed(() =>
    this.storage() === this.ofSection ? undefined : storageOf(this.storage()),
  );
}

/** One setting with any control: `<ui-setting label="…"><button class="btn">…</button></ui-setting>`. */
@Component({
  selector: 'ui-setting',
  imports: [SettingNameComponent],
  host: { class: 'setting' },
  template: `
    <setting-name
      [label]="label()"
      [hint]="hint()"
      [text]="text()"
      [note]="note()"
      [storage]="storage()"
      [changed]="changed()"
      [problem]="problem()"
    />
    <ng-content />
  `,
})
export class SettingComponent {
  readonly label = input('');
  readonly hint = input<string>();
  readonly text = input<string>();
  readonly note = input<string>();
  readonly storage = input<SettingsStorageLocation>();
  readonly changed = input(false);
  readonly problem = input<NotificationText>();
}
