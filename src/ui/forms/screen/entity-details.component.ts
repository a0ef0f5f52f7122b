import { NgComponentOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  effect,
  Injector,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { textIfKnown } from '#foundation/contract/texts';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { DialogService } from '#ui/widgets/dialog';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import type { FormNews } from '../contract/form-state';
import { FormController } from '../data/form-controller';
import { ErrorDisplayComponent } from '../fields/error-display.component';
import { FormStateDirective } from '../fields/form-state.directive';
import { EntityListDisplayComponent } from '../shared/entity-list-display.component';
import { FeedbackDisplayComponent } from '../shared/feedback-display.component';
import { replaceQuestion } from '../shared/replace-question';
import { ActionRuns } from './action-runs';
import { listsIn } from './copies';
import { EntityActionsComponent } from './entity-actions.component';
import { EntityFieldsComponent } from './entity-fields.component';
import { EntityScreenContext, listTitleKey } from './screen-context';
import { formClasses, formSource } from './sources';

/** One entity, or several at once: to look at, to change, to delete, or to be made. */
@Component({
  selector: 'entity-details',
  imports: [
    EntityActionsComponent,
    EntityFieldsComponent,
    EntityListDisplayComponent,
    ErrorDisplayComponent,
    FeedbackDisplayComponent,
    FormStateDirective,
    NgComponentOutlet,
    TranslatePipe,
  ],
  providers: [ActionRuns],
  host: { '[class.in-list]': 'isInList' },
  templateUrl: './entity-details.component.html',
  styles: `
    :host { display: block; min-height: 0; height: 100%; }
    form {
      --end: max(var(--space-4), 100% - var(--page) - var(--space-4));
      display: grid;
      grid-template-rows: auto minmax(0, 1fr) auto auto;
      height: 100%;
    }
    /* The upper end of a form below a row is soon out of sight, its buttons are where one presses them. */
    :host(.in-list) form > :not(.body) { order: 1; }
    .body { overflow: auto; padding: var(--space-4) var(--end) var(--space-4) var(--space-4); }
    .footer {
      position: relative;
      flex-wrap: wrap;
      padding: var(--space-3) var(--end) var(--space-4) var(--space-4);
      border-top: 1px solid var(--border);
    }
    .footer:not(:has(button)) { display: none; }
    /* Above the buttons, which often fill the line. */
    .state {
      position: absolute;
      inset: auto var(--end) calc(100% + 1px) auto;
      padding: var(--space-1) var(--space-2);
      border-radius: var(--radius-s) var(--radius-s) 0 0;
      background: var(--surface);
    }
    .state:empty { display: none; }
    /* Only where the server takes its time. */
    .spinner { --icon: 1rem; animation: spin 0.8s linear infinite, appear 180ms 1s backwards; }
    entity-list-display { flex-wrap: wrap; margin-bottom: var(--space-4); }
  `,
})
export class EntityDetailsComponent {
  protected readonly context = inject(EntityScreenContext);
  protected readonly isInList = this.context.app.inlineApp;
  /** The lists of a form that a copy begins without. */
  protected readonly leftOut = signal('');
  private readonly injector = inject(Injector);
  private readonly source = formSource(this.context.screen, this.context);
  readonly controller = new FormController(this.context.settings, {
    ...this.source,
    nameOf: (object) => this.nameOf(object),
    copyOf: (template) => {
      const names = listsIn(template, this.context.screen, this.injector).map(listTitleKey);
      this.leftOut.set(names.map((key) => this.context.words.texts.getTranslation(key)).join(', '));
      return this.source.copyOf(template);
    },
  });
  protected readonly form = this.controller.form;
  protected readonly pending = inject(PendingInput);
  private readonly classes = formClasses(this.context.screen);
  protected readonly runs = inject(ActionRuns);
  protected readonly openTab = signal('');
  private readonly fields = viewChild('fields', { read: EntityFieldsComponent });
  /** Also by what is no value yet, and by what is saved by itself. */
  readonly edited = computed(() => {
    const { form } = this;
    // A copy is wanted as it is.
    const isCopy = form.mode() === 'Create' && this.controller.selected().length > 0;
    const isWanted = isCopy && form.submitAttempt() && !form.processing();
    const isWritten = form.modified() || form.refused().size > 0 || this.pending.isUnfinished() || isWanted;
    // Whoever has lost the right to write could neither save nor cancel.
    return (isWritten && form.modify()) || form.draftTabs().size > 0;
  });
  private readonly ready = dataEventToSignal(this.context.api.onConnectionReady);
  protected readonly isConnected = computed(() => this.ready() !== false);
  /** What is shown, in words. */
  protected readonly subject = computed(() => {
    const [first, ...others] = this.form.objects();
    return others.length
      ? this.context.words.texts.getTranslation('form.title.several', others.length + 1)
      : first && this.nameOf(first);
  });
  /** What others have done meanwhile. In a list there may be no sight of it, so the form around that says it. */
  readonly news = computed((): FormNews | undefined => {
    const { texts } = this.context.words;
    const { isGone, remoteChange } = this.controller;
    if (isGone()) return { message: texts.getTranslation('form.entryDeleted', this.subject()) };
    if (!remoteChange()) return this.form.draftNews();
    return { message: texts.getTranslation('form.remoteChange'), close: () => remoteChange.set(false) };
  });
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly body = viewChild<ElementRef<HTMLElement>>('body');

  private readonly footer = viewChild<ElementRef<HTMLElement>>('footer');
  private sent = Promise.resolve();
  private readonly keyboard = inject(WindowKeyboard);
  private readonly dialogs = inject(DialogService);

  constructor() {
    const { app, screen } = this.context;
    const { texts } = this.context.words;
    const { injector } = this;
    effect(() => {
      const [first, ...others] = this.form.objects();
      const isNew = this.form.mode() === 'Create';
      const missing = this.controller.isGone() ? 'form.title.deleted' : 'generic.loading';
      const title = isNew ? this.nameOfNew() : (this.subject() ?? texts.getTranslation(missing));
      app.setTitle(
        'generic.appTitle.any',
        title,
        (!others.length && this.iconOf(first)) || screen.iconCssClass,
      );
    });
    // Whoever begins to write can go on without the mouse.
    effect((onCleanup) => {
      if (!this.form.modify()) return;
      if (this.controller.loaded()) {
        afterNextRender({ read: () => this.focusFirstField() }, { injector });
        return;
      }
      const { promise, resolve } = Promise.withResolvers<void>();
      this.keyboard.waitFor(promise);
      onCleanup(resolve);
    });
    // The button that was pressed goes with the mode it belongs to.
    let previousMode: string | undefined;
    effect(() => {
      const mode = this.form.mode();
      // A new entity comes back from the server first.
      if (!this.controller.loaded()) return;
      if (mode !== previousMode) afterNextRender({ read: () => this.keepFocus() }, { injector });
      previousMode = mode;
    });
    effect(() => {
      const edited = this.edited();
      app.setAppNotificationInfo(edited);
      // What is written goes with "Cancel" or "Save", never by the way; a deleted entity has neither.
      app.closeProhibited.set(edited && !this.controller.isGone());
    });
  }

  scrollElement(): ElementRef<HTMLElement> | undefined {
    return this.body();
  }

  protected nameOf(object: object): string | undefined {
    const { id, fullDisplay, name, title } = this.classes.entityIn(object);
    const { screen, words } = this.context;
    const display = words.displays?.get(screen.entityName, id)?.fullDisplay;
    const known = [display, fullDisplay, name, title].find((text) => text) as string | undefined;
    return screen.titleOf?.(object) || known;
  }

  /** Tells what kind it is, where there are several. */
  private iconOf(object: object | undefined): string | undefined {
    const { screen, words } = this.context;
    const { id } = object ? this.classes.entityIn(object) : {};
    return words.displays?.getCssIcon(screen.entityName, id);
  }

  /** Where there are several kinds, a new one says which it is. */
  private nameOfNew(): string {
    const { screen, settings, words } = this.context;
    const { texts } = words;
    const kindKey = screen.kindOf?.(this.form.current()) ?? `entity.${settings().createEntityName}`;
    const kind = textIfKnown(texts, kindKey);
    return kind ? texts.getTranslation('form.title.new', kind) : texts.getTranslation('generic.new');
  }

  private focusFirstField(): void {
    const controls = this.body()?.nativeElement.querySelectorAll<HTMLElement>('input, select, textarea');
    const isFree = (control: HTMLElement) => !control.matches(':disabled, [type=file], [hidden] *');
    this.keyboard.offer([...(controls ?? [])].find(isFree));
  }

  private keepFocus(): void {
    // What opens below a row may stand out of sight, with the buttons of the form around it in its place.
    const asked = this.form.mode() === 'Delete' ? this.footer()?.nativeElement : this.element;
    if (this.form.mode() !== 'View') asked?.scrollIntoView?.({ block: 'nearest' });
    if (document.activeElement !== this.element && !this.keyboard.isFree()) return;
    const buttons = this.footer()?.nativeElement.querySelectorAll<HTMLElement>('button:not(.tone-danger)');
    [...(buttons ?? [])].at(-1)?.focus();
  }

  protected submit(event: Event): void {
    event.preventDefault();
    // The form may stand inside another one.
    event.stopPropagation();
    this.sent = this.save();
  }

  private async save(): Promise<void> {
    if (!(await this.pending.settled())) {
      // What is unclear may stand on another tab.
      if (this.pending.isUnfinished()) await this.fields()?.showErrors();
    } else if (!(await this.mayReplace())) return;
    else if (await this.controller.save()) this.keepKeyboard();
    else {
      await this.fields()?.showErrors();
      if (!this.form.wrong().size) this.showRefusal();
    }
  }

  private async mayReplace(): Promise<boolean> {
    const question = this.form.check() && replaceQuestion(this.form, this.context.words);
    return !question || this.dialogs.ask(question);
  }

  /** In a list, the reason pushes the buttons down. */
  private showRefusal(): void {
    const read = () => this.footer()?.nativeElement.scrollIntoView?.({ block: 'nearest' });
    afterNextRender({ read }, { injector: this.injector });
  }

  /** Over when the server has answered what was saved or deleted last, also in the lists of the form. */
  async answered(): Promise<void> {
    await Promise.all([this.sent, this.form.draftsAnswered()]);
    // Lists say with the next rendering that they hold nothing unsaved any more.
    if (!this.form.draftTabs().size) return;
    await new Promise<void>((resolve) =>
      afterNextRender({ read: () => resolve() }, { injector: this.injector }),
    );
  }

  /** Back to what the server has. */
  discard(): void {
    this.pending.giveUp();
    this.form.resetAll();
  }

  protected cancel(): void {
    this.pending.giveUp();
    if (!this.controller.cancel()) this.context.app.close();
  }

  protected delete(): void {
    this.sent = this.remove();
  }

  private async remove(): Promise<void> {
    if (!(await this.controller.delete())) {
      this.showRefusal();
      return;
    }
    this.keepKeyboard();
    this.context.app.close();
  }

  /** Fields and buttons that wait lose it, and go before those come that take their place. */
  private keepKeyboard(): void {
    if (this.keyboard.isFree() || this.element.contains(document.activeElement)) this.holdKeyboard();
  }

  /** Until there is a control that can take it. */
  holdKeyboard(): void {
    const { element } = this;
    element.tabIndex = -1;
    element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
    element.focus({ preventScroll: true });
  }

  /** Of several entities, one that is to stay as it is. */
  protected leaveOut(id: EntityId): void {
    const selectedIds = this.context.settings().selectedIds?.filter((other) => other !== id);
    this.context.settings.update((settings) => ({ ...settings, selectedIds }));
  }
}
