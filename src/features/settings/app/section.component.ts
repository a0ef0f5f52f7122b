import { NgComponentOutlet } from '@angular/common';
import {
  Component,
  computed,
  ElementRef,
  Injector,
  inject,
  input,
  resource,
  type Signal,
} from '@angular/core';
import { DocuHelpComponent } from '#features/documentation/shared/docu-help.component';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SettingsSectionDescriptor } from '../contract/sections';
import { SECTION_ID, SECTION_STORAGE, storageOf } from '../shared/setting.component';

/** One section of the settings, in its card. */
@Component({
  selector: 'settings-section',
  imports: [DocuHelpComponent, NgComponentOutlet, TranslatePipe],
  host: { role: 'group', '[attr.aria-labelledby]': `'settings-' + section().id` },
  template: `
    <div class="line head">
      <h3 class="title" [id]="'settings-' + section().id" [class.visually-hidden]="only() || section().isNamedByFirst">
        {{ 'settings.section.' + section().id | translate }}
      </h3>
      @if (section().help && !only()) { <docu-help [file]="section().help" /> }
      @if (storage(); as storage) {
        <small class="line caption muted" [class.is-profile]="section().storageLocation === 'Profile'">
          <i [class]="'icon icon-s ' + storage.storageIcon" aria-hidden="true"></i>
          {{ storage.storageKey | translate }}
        </small>
      }
    </div>
    <div class="card">
      @if (component.hasValue()) {
        <ng-container [ngComponentOutlet]="component.value()" [ngComponentOutletInjector]="injector()" />
      } @else if (component.error()) {
        <p class="muted">{{ 'generic.error' | translate }}</p>
      }
    </div>
  `,
  styles: `
    :host { display: block; margin-bottom: var(--space-5); }
    .head { flex-wrap: wrap; margin-bottom: var(--space-2); gap: 0 var(--space-3); }
    small { --gap: var(--space-1); }
    .is-profile { color: var(--accent); }
    .card { padding-block: var(--space-1); min-height: 3.5rem; }
  `,
})
export class SectionComponent {
  readonly section = input.required<SettingsSectionDescriptor>();
  /** The chapter has no other, so its own headline says enough. */
  readonly only = input(false);

  protected readonly storage = computed(() => storageOf(this.section().storageLocation));

  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly parent = inject(Injector);
  protected readonly component = resource({
    params: () => this.section(),
    loader: ({ params }) => params.load(),
  });
  readonly loaded: Signal<boolean> = computed(() => !this.component.isLoading());
  protected readonly injector = computed(() =>
    Injector.create({
      parent: this.parent,
      providers: [
        { provide: SECTION_STORAGE, useValue: this.section().storageLocation },
        { provide: SECTION_ID, useValue: this.section().id },
      ],
    }),
  );
}
