import { computed, DestroyRef, effect, Injectable, inject, signal } from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { EqualityHelper } from '#foundation/contract/equality';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import type { AppRef } from '#ui/frame/contract/layout';
import { DialogService } from '#ui/widgets/dialog';
import type { EntityAppSettings } from '../contract/entity-screen';
import type { FormNews } from '../contract/form-state';
import { ListDetailSettings, type ListSelectionEvent } from '../contract/list-details';
import { discardQuestion } from '../shared/discard-question';
import type { EntityAppComponent } from './entity-app.component';
import { EntityScreenContext } from './screen-context';

/** The form for what is selected in a list: beside the list, or in place of a row. */
@Injectable()
export class ListForm {
  private readonly context = inject(EntityScreenContext);
  private readonly app = this.context.app;
  private readonly dialogs = inject(DialogService);
  private readonly keyboard = inject(WindowKeyboard);

  readonly isEditedInPlace = this.app.inlineApp && !!this.context.screen.editInPlace;
  /** What the form below a row, or above all of them, shows. */
  readonly inPlace = signal<EntityAppSettings | undefined>(undefined);
  readonly appInPlace = signal<AppRef | undefined>(undefined);
  readonly openId = computed(() => {
    const { formMode, selectedIds } = this.inPlace()?.listDetailSettings ?? {};
    return formMode === 'Create' ? undefined : selectedIds?.[0];
  });
  /** A form can hold several lists, each of which opens a form of its own. */
  private readonly formId = this.app.inlineApp ? `details-${this.app.appId}` : 'details';
  private readonly details = computed(
    () =>
      (this.appInPlace() ?? this.app.getAssociateAppRef(this.formId)) as
        | AppRef<EntityAppSettings, EntityAppComponent>
        | undefined,
  );
  readonly selectedIds = computed(() => this.details()?.appSettings().listDetailSettings.selectedIds ?? []);
  /** Without room for both, it would hide the list from whoever is still choosing. */
  readonly behind = computed(() => {
    const form = this.details();
    if (!form || !this.context.standsAlone || !this.context.settings().multiselect) return undefined;
    return [this.app, form].every((app) => app.layoutInfo().visible) ? undefined : form;
  });
  /** Of what somebody writes in one of the rows. */
  readonly news = computed((): FormNews | undefined => {
    const form = this.appInPlace() && this.details();
    return form?.notificationInfo().edited ? form.instance.news() : undefined;
  });

  constructor() {
    // Whoever closes the form of several entries is done with them.
    effect((onCleanup) => {
      const remove = this.details()?.onClose(() => this.setMultiselect(false));
      onCleanup(() => remove?.());
    });
    if (this.app.inlineApp) {
      // The form around this list has to wait for the form of an entry.
      effect(() => this.app.closeProhibited.set(!!this.details()?.notificationInfo().edited));
      inject(DestroyRef).onDestroy(() => this.details()?.close());
    }
    // A row is open for the time of a change.
    effect(() => {
      const { formMode } = this.details()?.appSettings().listDetailSettings ?? {};
      const began = this.inPlace()?.listDetailSettings.formMode;
      if (this.appInPlace() && formMode === 'View' && began !== 'View') this.inPlace.set(undefined);
    });
  }

  isSending(): boolean {
    return !!this.details()?.instance?.isSending();
  }

  select(selectedIds: readonly EntityId[]): void {
    const open = this.details();
    const isSame = EqualityHelper.equals(selectedIds, this.selectedIds());
    // Whoever clicks what they are writing in goes on writing.
    if (isSame && open?.instance.hasChanges()) open.focus();
    else if (selectedIds.length) void this.open({ selectedIds, selectMode: 'View' });
    else void this.close();
  }

  async toggle(id: EntityId): Promise<void> {
    if (this.openId() !== id) await this.open({ selectedIds: [id], selectMode: 'Edit' });
    else if (await this.mayLeave()) this.inPlace.set(undefined);
  }

  /** Opens the form beside the list, or shows the selection in the one that is there. */
  async open(selection: ListSelectionEvent, start?: object): Promise<void> {
    const listDetailSettings = ListDetailSettings.detailsFromSelection(selection);
    const settings = { listDetailSettings, filter: { ...this.context.filter(), ...start } };
    const isKeyboardFree = this.keyboard.watch();
    if (this.isEditedInPlace && selection.selectMode === 'Create') {
      await this.answered();
      // It is easily taken for the button that adds what has just been typed.
      const begun = this.details();
      if (begun?.appSettings().listDetailSettings.formMode === 'Create') return begun.instance.focus();
    }
    if (EqualityHelper.equals(settings, this.inPlace()) || !(await this.mayLeave())) return;
    const open = this.details();
    if (this.isEditedInPlace) {
      this.appInPlace.set(undefined);
      this.inPlace.set(settings);
    } else if (open) {
      open.instance.discardChanges();
      open.appSettings.set(settings);
      if (isKeyboardFree()) open.focus();
    } else if (this.app.inlineApp) {
      await this.app.openAssociatePopup(this.app.elementRef, this.formId, this.context.type, settings);
    } else await this.app.openAssociateApp('Center', this.formId, this.context.type, settings);
    if (selection.selectMode === 'View' && this.behind()) this.app.focus();
  }

  async close(): Promise<boolean> {
    const mayLeave = await this.mayLeave();
    const { multiselect } = this.context.settings();
    if (mayLeave) this.details()?.close();
    // Whoever takes the last one out goes on choosing.
    this.setMultiselect(multiselect);
    return mayLeave;
  }

  /** Whatever took it away; the next one may be there already. */
  closedInPlace(form: AppRef): void {
    if (this.appInPlace() !== form) return;
    this.appInPlace.set(undefined);
    this.inPlace.set(undefined);
  }

  async answered(): Promise<void> {
    await this.details()?.instance.answered();
  }

  private async mayLeave(): Promise<boolean> {
    await this.answered();
    if (!this.details()?.instance.hasChanges()) return true;
    return this.dialogs.ask(discardQuestion(this.context.words.texts));
  }

  private setMultiselect(multiselect: boolean | undefined): void {
    this.context.settings.update((settings) => ({ ...settings, multiselect }));
  }
}
