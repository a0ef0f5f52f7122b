import {
  Component,
  computed,
  type ElementRef,
  effect,
  Injector,
  inject,
  linkedSignal,
  type Signal,
  viewChild,
} from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import type { FormNews } from '../contract/form-state';
import type { LookupApp } from '../contract/list-details';
import { EntityDetailsComponent } from './entity-details.component';
import { EntityListComponent } from './entity-list.component';
import { EntityScreenContext } from './screen-context';

/** Enough for a list of many columns, with the side bars beside it. */
const roomyWidth = 900;

/** Every screen of the administration: a list, a list to choose from, or a form, as its settings say. */
@Component({
  selector: 'entity-app',
  imports: [EntityDetailsComponent, EntityListComponent],
  providers: [EntityScreenContext],
  template: `
    @if (isDetails()) {
      @for (form of [formId()]; track form) { <entity-details /> }
    } @else { <entity-list /> }
  `,
  styles: ':host { display: grid; height: 100%; }',
})
export class EntityAppComponent implements AppHooks, LookupApp {
  private readonly app = inject(AppRef);
  private readonly keyboard = inject(WindowKeyboard);
  private readonly context = inject(EntityScreenContext);
  private readonly injector = inject(Injector);
  readonly onChoose = this.context.onChoose;
  private readonly list = viewChild(EntityListComponent);
  private readonly details = viewChild(EntityDetailsComponent);
  protected readonly isDetails = computed(() => this.context.settings().listDetailMode === 'Detail');
  /** What is new gets a form of its own, and keeps it once it is saved. */
  protected readonly formId = linkedSignal<number | undefined, number | undefined>({
    source: () => this.context.settings().newId,
    computation: (newId, previous) => newId ?? previous?.value,
  });

  constructor() {
    // In a small window, a form takes the place of its list.
    if (this.isDetails() && this.app.associateOf)
      this.app.backToTarget.set(this.app.layoutManager.getAppRef(this.app.associateOf));
    this.app.setLayoutingPreferences(
      this.context.isLookup
        ? { sizes: [{ width: 340, height: 56 }], disableScroll: true, preventAppFocus: true }
        : {
            sizes: [
              this.app.area() === 'Popup'
                ? { width: 420, height: 560 }
                : { width: this.isDetails() ? 380 : 640 },
            ],
            stretchable: !this.isDetails(),
            bringsTitle: !this.isDetails(),
            disableScroll: true,
          },
    );
  }

  afterAppInitialized(restoring: boolean): void {
    // Nobody is asked for a second time whether something shall go.
    if (restoring && this.context.settings().formMode === 'Delete')
      this.context.settings.update((settings) => ({ ...settings, formMode: 'View' }));
    if (!restoring) this.makeRoom();
  }

  private makeRoom(): void {
    const { associateOf, createdInArea, hideSidebars, inlineApp, layoutManager, visibleSize } = this.app;
    if (createdInArea !== 'Center' || inlineApp) return;
    if (associateOf) {
      // A form leaves everything around its list as it is.
      hideSidebars.set(!!layoutManager.getAppRef(associateOf)?.hideSidebars());
      return;
    }
    if (!this.context.type.needsRoom || this.isDetails()) return;
    const placed = effect(
      () => {
        const { width } = visibleSize();
        if (!width) return;
        hideSidebars.set(width < roomyWidth);
        placed.destroy();
      },
      { injector: this.injector },
    );
  }

  /** A form that is only looked at has nothing to write in, so its button to change it comes next. */
  focus(): void {
    const controls = [
      'input[type=search]',
      'tr[tabindex="0"]',
      '.body :is(input, select, textarea)',
      '.footer .btn-solid',
    ];
    const found = controls.flatMap((selector) => [
      ...this.app.elementRef.nativeElement.querySelectorAll(selector),
    ]);
    const isFree = (control: Element) => !control.matches(':disabled, [hidden] *');
    const control = found.find(isFree) as HTMLElement | undefined;
    if (control) this.keyboard.give(control);
    else this.details()?.holdKeyboard();
  }

  readonly news: Signal<FormNews | undefined> = computed(() => (this.details() ?? this.list()?.form)?.news());

  isSending(): boolean {
    return !!this.details()?.controller.form.processing();
  }

  hasChanges(): boolean {
    return !!(this.details()?.edited() ?? this.app.closeProhibited());
  }

  /** Nobody gives up what is on its way to the server. */
  async answered(): Promise<void> {
    await (this.details() ?? this.list()?.form)?.answered();
  }

  discardChanges(): void {
    this.details()?.discard();
  }

  scrollElement(): ElementRef<HTMLElement> | undefined {
    return this.list()?.scrollElement() ?? this.details()?.scrollElement();
  }

  reached(): EntityId | undefined {
    return this.list()?.reached();
  }

  onlyFound(): EntityId | undefined {
    return this.list()?.onlyFound();
  }
}
