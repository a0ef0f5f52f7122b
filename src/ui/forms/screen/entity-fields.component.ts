import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  effect,
  Injector,
  inject,
  input,
  linkedSignal,
  runInInjectionContext,
  signal,
  type Type,
} from '@angular/core';
import type { AppRef } from '#ui/frame/contract/layout';
import { TabDirective, TabPanelDirective, TabsDirective } from '#ui/widgets/tabs';
import { TranslatePipe } from '#ui/widgets/translate';
import type { AnyEntity, EntityAppSettings, FormField, FormGroup, SubList } from '../contract/entity-screen';
import { ListDetailSettings } from '../contract/list-details';
import { FormStateDirective } from '../fields/form-state.directive';
import { InlineAppComponent } from '../shared/inline-app.component';
import { customFormGroups } from '../state/custom-fields';
import { EntityFieldComponent, isFieldShown } from './entity-field.component';

/** The groups of a form, as a screen describes them, and the fields that the company has added. */
@Component({
  selector: 'entity-fields',
  imports: [
    EntityFieldComponent,
    InlineAppComponent,
    NgComponentOutlet,
    NgTemplateOutlet,
    TabDirective,
    TabPanelDirective,
    TabsDirective,
    TranslatePipe,
  ],
  template: `
    @if (tabs().length > 1) {
      <div class="tabs" [(ui-tabs)]="tab">
        @for (key of tabs(); track key) {
          <button type="button" class="tab" [ui-tab]="key">
            {{ key | translate }}
            @if (hasErrors(key)) {
              <i class="icon icon-s icon-error" role="img" [attr.aria-label]="'form.tabHasErrors' | translate"></i>
            }
          </button>
        }
      </div>
      <div [ui-tab-panel]="tab()"><ng-container [ngTemplateOutlet]="content" /></div>
    } @else {
      <ng-container [ngTemplateOutlet]="content" />
    }
    <ng-template #content>
      <div class="stack">
      @for (group of shown(); track $index) {
        <section class="stack" [class.is-bare]="!group.showsFields">
          @if (group.title ?? (group.titleKey && (group.titleKey | translate)); as title) {
            <h3 class="title">{{ title }}</h3>
          }
          @for (entry of group.entries; track $index) {
            @if (entry.component; as component) {
              <div class="part"><ng-container *ngComponentOutlet="component" /></div>
            } @else if (entry.spec) {
              <entity-field [spec]="entry.spec" />
            } @else if (entry.sub; as sub) {
              @if (form().mode() !== 'Create') {
                <inline-app class="sub" [appType]="sub.list" [appSettings]="settingsOf(sub)"
                  (onAppInitialized)="lists.set([...lists(), $event])"
                  (onAppClosed)="forget($event)"
                />
              }
            }
          }
        </section>
      }
      </div>
    </ng-template>
  `,
  styles: `
    .stack { --gap: var(--space-5); }
    section.stack { --gap: 0.875rem; }
    /* Some parts have nothing to show at the moment. */
    .part:has(> :empty) { display: none; }
    .is-bare:not(:has(> .sub, > .part > :not(:empty))) { display: none; }
    .part { display: grid; }
    section + section { border-top: 1px solid var(--border); padding-top: var(--space-5); }
    .sub { display: block; }
    .tabs { margin-bottom: var(--space-4); overflow-x: auto; }
  `,
})
export class EntityFieldsComponent {
  readonly groups = input.required<readonly FormGroup<AnyEntity>[]>();
  protected readonly form = inject(FormStateDirective).state;
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Those that stand among the fields. */
  readonly lists = signal<readonly AppRef[]>([]);

  private readonly all = computed((): readonly ShownGroup[] => {
    const custom = customFormGroups(this.form().content().fields);
    const groups = runInInjectionContext(this.injector, () =>
      this.groups().filter(({ visible }) => visible?.(this.form()) ?? true),
    );
    const { tabKey } = groups[0] ?? {};
    const added = custom.map(
      ({ title, fields }): ShownGroup =>
        title ? { title, tabKey, fields } : { titleKey: 'generic.customFields', tabKey, fields },
    );
    return [...groups, ...added];
  });
  protected readonly tabs = computed(() => [...new Set(this.all().map(({ tabKey = '' }) => tabKey))]);
  protected readonly tab = linkedSignal<readonly string[], string>({
    source: this.tabs,
    computation: (tabs, previous) =>
      previous && tabs.includes(previous.value) ? previous.value : (tabs[0] ?? ''),
  });
  /** The fields of all tabs, as those out of sight have to be right as well. */
  private readonly paths = computed(() =>
    this.all().flatMap(({ fields, tabKey = '' }) =>
      fields.flatMap((field) => {
        const { spec } = entryOf(field);
        return spec && isFieldShown(spec, this.form()) ? { path: spec.field, tabKey } : [];
      }),
    ),
  );
  protected readonly shown = computed(() =>
    this.all()
      .filter(({ tabKey = '' }) => tabKey === this.tab())
      .map(({ title, titleKey, fields }) => {
        const entries = fields.map(entryOf);
        const specs = entries.flatMap(({ spec }) => spec ?? []);
        const showsFields = specs.some((spec) => isFieldShown(spec, this.form()));
        // No title stands over nothing.
        const isFilled = !specs.length || showsFields;
        return { entries, isFilled, showsFields, ...(isFilled && { title, titleKey }) };
      })
      .filter(({ entries, isFilled }) => isFilled || entries.some(({ spec }) => !spec)),
  );

  constructor() {
    effect((onCleanup) => {
      const hide = this.paths().map(({ path }) => this.form().show(path));
      onCleanup(() => {
        for (const each of hide) each();
      });
    });
  }

  /** Leads to the first field that has to be put right, on whatever tab it stands. */
  showErrors(): void {
    const wrong = this.tabs().find((tab) => this.hasErrors(tab));
    if (wrong !== undefined && !this.hasErrors(this.tab())) this.tab.set(wrong);
    const focus = () => this.element.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus();
    afterNextRender({ read: focus }, { injector: this.injector });
  }

  protected forget(list: AppRef): void {
    this.lists.update((lists) => lists.filter((other) => other !== list));
  }

  protected settingsOf({ filter, hideCreate, pageSize = 10 }: SubList): EntityAppSettings {
    const listDetailSettings = ListDetailSettings.list(pageSize);
    return { listDetailSettings, filter: filter(this.form().base()), hideCreate };
  }

  protected hasErrors(tab: string): boolean {
    return this.paths().some(({ path, tabKey }) => {
      const field = tabKey === tab && this.form().field(path);
      return field && !!(field.errors() || field.serverErrors().length);
    });
  }
}

/** The company names its own groups. */
type ShownGroup = FormGroup<AnyEntity> & { readonly title?: string };

interface Entry {
  readonly component?: Type<unknown>;
  readonly spec?: FormField<AnyEntity>;
  readonly sub?: SubList;
}

function entryOf(field: string | FormField<AnyEntity> | SubList | Type<unknown>): Entry {
  if (typeof field === 'function') return { component: field };
  if (typeof field === 'string') return { spec: { field } };
  return 'list' in field ? { sub: field } : { spec: field };
}
