import { NgComponentOutlet } from '@angular/common';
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
  model,
  runInInjectionContext,
  signal,
  type Type,
} from '@angular/core';
import { EqualityHelper } from '#foundation/contract/equality';
import { toggled } from '#foundation/contract/helpers';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import type { AppRef } from '#ui/frame/contract/layout';
import { FoldComponent } from '#ui/widgets/fold';
import { PendingInput } from '#ui/widgets/pending-input';
import { TabDirective, TabPanelDirective, TabsDirective } from '#ui/widgets/tabs';
import { TranslatePipe } from '#ui/widgets/translate';
import type { AnyEntity, EntityAppSettings, FormField, FormGroup, SubList } from '../contract/entity-screen';
import { ListDetailSettings } from '../contract/list-details';
import { FormStateDirective, FormTabDirective } from '../fields/form-state.directive';
import { InlineAppComponent } from '../shared/inline-app.component';
import { customFormGroups } from '../state/custom-fields';
import type { EntityAppComponent } from './entity-app.component';
import { EntityFieldComponent, isFieldShown, placesOf } from './entity-field.component';

/** The groups of a form, as a screen describes them, and the fields that the company has added. */
@Component({
  selector: 'entity-fields',
  imports: [
    EntityFieldComponent,
    FoldComponent,
    FormTabDirective,
    InlineAppComponent,
    NgComponentOutlet,
    TabDirective,
    TabPanelDirective,
    TabsDirective,
    TranslatePipe,
  ],
  template: `
    @if (tabs().length > 1) {
      <div class="tabs" [ui-tabs]="tab()" (ui-tabsChange)="openTab.set($event)">
        @for (key of tabs(); track key) {
          <button type="button" class="tab" [ui-tab]="key">
            {{ key | translate }}
            @if (hasErrors(key)) {
              <i class="icon icon-s icon-error" role="img" [attr.aria-label]="'form.tabHasErrors' | translate"></i>
            }
          </button>
        }
      </div>
    }
    @for (panel of panels(); track panel.key) {
      @let isOpen = panel.key === tab();
      <div class="stack panel" [form-tab]="panel.key" [ui-tab-panel]="tabs().length > 1 ? panel.key : ''" [hidden]="!isOpen">
      @for (group of panel.groups; track $index) {
        <section class="stack" [class.is-bare]="!group.showsFields">
          @if (group.fold; as fold) {
            <button type="button" ui-fold [open]="!group.isFolded" (click)="toggle(fold)">
              {{ fold + (group.isFolded ? '.show' : '.hide') | translate }}
            </button>
          }
          @if (group.title ?? (group.titleKey && (group.titleKey | translate)); as title) {
            <h3 class="title">{{ title }}</h3>
          }
          @for (entry of group.entries; track $index) {
            @if (entry.component; as component) {
              <div class="part"><ng-container *ngComponentOutlet="component" /></div>
            } @else if (entry.spec && (drawn().has(panel.key) || entry.spec.component)) {
              <entity-field [spec]="entry.spec" />
            } @else if ((isOpen || form().draftTabs().has(panel.key)) && entry.sub; as sub) {
              @if (form().mode() !== 'Create') {
                <inline-app class="sub" [appType]="sub.list" [appSettings]="settingsOf(sub)"
                  (onAppInitialized)="addDraft($event, panel.key)"
                />
              }
            }
          }
        </section>
      }
      </div>
    }
  `,
  styles: `
    .stack { --gap: var(--space-5); }
    .panel[hidden] { display: none; }
    section.stack { --gap: 0.875rem; }
    /* Some parts have nothing to show at the moment. */
    .part:has(> :empty) { display: none; }
    .is-bare:not(:has(> .sub, > .part > :not(:empty))) { display: none; }
    .part { display: grid; }
    section + section { border-top: 1px solid var(--border); padding-top: var(--space-5); }
    .sub { display: block; }
    [ui-fold] { justify-self: start; padding: 0; color: var(--accent); font: inherit; }
    /* With room for the line below the open tab, which would have the tabs scroll up and down as well. */
    .tabs { margin-bottom: var(--space-4); padding-bottom: 1px; overflow-x: auto; }
  `,
})
export class EntityFieldsComponent {
  readonly groups = input.required<readonly FormGroup<AnyEntity>[]>();
  readonly customFoldKeys = input<string>();
  protected readonly form = inject(FormStateDirective).state;
  private readonly injector = inject(Injector);
  private readonly keyboard = inject(WindowKeyboard, { optional: true });
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  private readonly all = computed((): readonly ShownGroup[] => {
    const custom = customFormGroups(this.form().content().fields);
    const groups = runInInjectionContext(this.injector, () =>
      this.groups().filter(({ visible }) => visible?.(this.form()) ?? true),
    );
    const { tabKey } = groups[0] ?? {};
    const added = custom.map(
      ({ title, fields }): ShownGroup => ({
        ...(title ? { title } : { titleKey: 'generic.customFields' }),
        ...{ tabKey, fields, foldKeys: this.customFoldKeys() },
      }),
    );
    return [...groups, ...added];
  });
  protected readonly tabs = computed(() => [...new Set(this.all().map(({ tabKey = '' }) => tabKey))]);
  private readonly unfolded = signal<readonly string[]>([]);
  /** Stays the same from one entity to the next, as far as they have it. */
  readonly openTab = model('');
  protected readonly tab = computed(() => {
    const [first = ''] = this.tabs();
    return this.tabs().includes(this.openTab()) ? this.openTab() : first;
  });
  private readonly pending = inject(PendingInput);
  /** What is under way in a field, such as a name that the server looks for, ends with it: its tab stays until then. */
  protected readonly drawn = linkedSignal<readonly [tab: string, waits: boolean], ReadonlySet<string>>({
    source: () => [this.tab(), this.pending.isUnfinished()],
    computation: ([tab, waits], previous) => new Set([tab, ...((waits && previous?.value) || [])]),
  });
  /** While somebody writes, the components of all tabs are there: what they ask for is known to them alone. */
  protected readonly panels = computed(() =>
    this.tabs()
      .filter((key) => key === this.tab() || this.form().modify() || this.form().draftTabs().has(key))
      .map((key) => ({ key, groups: this.groupsOf(key) })),
  );

  constructor() {
    const places = computed(
      () =>
        this.all().flatMap(({ fields, tabKey = '' }) =>
          fields.flatMap((field) => {
            const { spec } = entryOf(field);
            return spec ? placesOf(spec, this.form(), tabKey) : [];
          }),
        ),
      { equal: EqualityHelper.equals },
    );
    effect((onCleanup) => onCleanup(this.form().show(...places())));
  }

  /** Leads to the first field that has to be put right, on whatever tab it stands. */
  async showErrors(): Promise<void> {
    await this.rendered();
    // What the form doesn't know of says so at its control, such as a name in place of a number.
    const panels = [...this.element.children].filter((child) => child.matches('.panel'));
    const shown = this.panels().filter((_, index) => panels[index]?.querySelector('[aria-invalid="true"]'));
    const wrong = this.tabs().filter((tab) => this.hasErrors(tab) || shown.some(({ key }) => key === tab));
    if (wrong[0] !== undefined && !wrong.includes(this.tab())) this.openTab.set(wrong[0]);
    await this.rendered();
    this.focusError();
  }

  private rendered(): Promise<void> {
    return new Promise((resolve) => {
      afterNextRender({ read: () => resolve() }, { injector: this.injector });
    });
  }

  /** Not every field has one control that could carry the error. */
  private focusError(): void {
    const sign = this.element.querySelector<HTMLElement>(
      '.panel:not([hidden]) :is([aria-invalid="true"], .error)',
    );
    const field = sign?.matches('.error') && sign.closest('field-notes')?.parentElement;
    const control = field ? field.querySelector<HTMLElement>('input, select, textarea, button') : sign;
    this.keyboard?.offer(control);
    // The message stands below the control.
    sign?.closest('.field, .setting')?.scrollIntoView?.({ block: 'center' });
  }

  protected addDraft(list: AppRef, tab: string): void {
    const instance = list.instance as EntityAppComponent;
    const { closeProhibited: isUnsaved } = list;
    const draft = { tab, isUnsaved, news: instance.news, answered: instance.answered.bind(instance) };
    list.onClose(this.form().addDraft(draft));
  }

  protected settingsOf({ createOnly, filter, hideCreate, pageSize = 10 }: SubList): EntityAppSettings {
    const listDetailSettings = { ...ListDetailSettings.list(pageSize), createEntityName: createOnly };
    return { listDetailSettings, filter: filter(this.form().base()), hideCreate };
  }

  protected hasErrors(tab: string): boolean {
    return [...this.form().wrong().values()].some((place) => place?.tab === tab);
  }

  protected toggle(foldKeys: string): void {
    this.unfolded.update((open) => toggled(open, foldKeys));
  }

  private groupsOf(tab: string) {
    const seen = new Set<string>();
    return this.all()
      .filter(({ tabKey = '' }) => tabKey === tab)
      .map(({ foldKeys, title, titleKey, fields }) => {
        const entries = fields.map(entryOf);
        const specs = entries.flatMap(({ spec }) => spec ?? []);
        const showsFields = specs.some((spec) => isFieldShown(spec, this.form()));
        // No title stands over nothing.
        const isFilled = !specs.length || showsFields;
        const canFold = foldKeys !== undefined && showsFields && !this.form().modify();
        const isFolded = canFold && !this.unfolded().includes(foldKeys);
        // Groups that fold together have one button.
        const fold = canFold && !seen.has(foldKeys) ? foldKeys : undefined;
        if (fold) seen.add(fold);
        return {
          ...{ fold, isFilled, isFolded, showsFields },
          entries: isFolded ? [] : entries,
          ...(isFilled && !isFolded && { title, titleKey }),
        };
      })
      .filter(({ entries, isFilled }) => isFilled || entries.some(({ spec }) => !spec));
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
