import { computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import type { Observable } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import { ApiClientError } from '#api/contract/api-client-error';
import type { CustomFieldDefinitions } from '#api/messages/custom-fields';
import type { DaoUpdateRequest, DaoUpdateResponse } from '#api/messages/data-access';
import type { EntityId } from '#api/messages/envelope';
import { type Clock, systemClock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import type { Refusals } from '../contract/entity-screen';
import type { FieldDescriptionList } from '../contract/fields';
import { type FormContent, FormState, type Validator } from '../contract/form-state';
import {
  type ListDetailSettings,
  type ListResult,
  mayDo,
  type SettingsSignal,
} from '../contract/list-details';
import { withCustomFields } from '../state/custom-fields';
import { allowedFields } from '../state/field-rights';
import { createRequest, deleteRequest, updateRequest } from './requests';
import { formErrors } from './server-errors';

const log = getLogger('FormController');
const savedMsecs = 2250;

export interface FormSource<Entity extends object> {
  readonly observe: (ids: readonly EntityId[]) => Observable<ListResult<Entity>>;
  /** Without it, nothing can be changed. */
  readonly update?: (request: DaoUpdateRequest) => Promise<DaoUpdateResponse>;
  readonly getId: (entity: Entity) => EntityId | undefined;
  readonly nameOf?: (entity: Entity) => string | undefined;
  readonly fieldsOf: (...entities: readonly Entity[]) => FieldDescriptionList;
  readonly newInstance: (className: string) => Entity;
  /** A new entity that begins as a copy of another, which the content shows. */
  readonly copyOf: (template: FormContent<Entity>) => Entity;
  readonly onBeforeUpdateSend?: (request: DaoUpdateRequest, form: FormState<Entity>) => void;
  readonly customValidatorByFieldName?: Readonly<Partial<Record<string, Validator<Entity>>>>;
  readonly refusals?: Refusals;
  readonly isDeletable?: (id: EntityId) => boolean;
}

/** Loads the chosen entities into a form, and saves or deletes them. Over with the injection context it is made in. */
export class FormController<Entity extends object = object> {
  readonly form: FormState<Entity>;
  readonly loaded = signal(false);
  /** The server could not be asked. */
  readonly error = signal<unknown>(undefined);
  /** Somebody else has changed what is being changed here. */
  readonly remoteChange = signal(false);
  readonly isGone = signal(false);
  private readonly saved = signal<readonly EntityId[] | undefined>(undefined);
  private forgetSaved = () => {};

  readonly selected = computed(() => this.settings().selectedIds ?? [], {
    equal: EqualityHelper.equals,
  });
  /** True for a moment. */
  readonly justSaved = computed(() => EqualityHelper.equals(this.saved(), this.selected()));
  private readonly created = computed(() => {
    const { formMode, createEntityName } = this.settings();
    return formMode === 'Create' ? (createEntityName ?? '') : undefined;
  });

  constructor(
    readonly settings: SettingsSignal,
    private readonly source: FormSource<Entity>,
    private readonly clock: Clock = systemClock,
  ) {
    inject(DestroyRef).onDestroy(() => this.forgetSaved());
    const empty = source.newInstance(untracked(settings).createEntityName ?? '');
    this.form = new FormState(
      { fields: source.fieldsOf(empty), objects: [empty] },
      source.customValidatorByFieldName,
    );
    effect((onCleanup) => {
      const [ids, created] = [this.selected(), this.created()];
      const subscription = untracked(() => this.load(ids, created));
      onCleanup(() => subscription.unsubscribe());
    });
    // Whatever else changes, a mode begins only once.
    const mode = computed(() => this.settings().formMode ?? 'View');
    effect(() => this.form.setMode(mode()));
  }

  ask(formMode: 'Modify' | 'Delete'): void {
    this.change({ formMode });
  }

  /** Answers false when there is nothing to go back to: what was to be made is given up. */
  cancel(): boolean {
    const isNew = this.form.mode() === 'Create';
    this.form.resetAll();
    this.remoteChange.set(false);
    if (!isNew) this.change({ formMode: 'View' });
    return !isNew;
  }

  async save(): Promise<boolean> {
    const { form, source } = this;
    if (form.processing() || !source.update || !form.modify() || !form.check()) return false;
    const ids = this.selected();
    const created = this.created();
    const isNew = created !== undefined;
    const changes = form.changes();
    if (!isNew && !changes.updateFields.length) return this.done({ formMode: 'View' });

    const request = isNew ? createRequest(changes, created, ids[0]) : updateRequest(changes, ids);
    source.onBeforeUpdateSend?.(request, form);
    const answer = await this.send(request);
    if (!answer) return false;
    form.adopt();
    const selectedIds = isNew ? answer.ids : ids;
    this.saved.set(selectedIds);
    this.forgetSaved();
    this.forgetSaved = this.clock.after(savedMsecs, () => this.saved.set(undefined));
    return this.done({ formMode: 'View', createEntityName: undefined, selectedIds });
  }

  async delete(): Promise<boolean> {
    return !this.form.processing() && !!(await this.send(deleteRequest(this.selected())));
  }

  private done(settings: Partial<ListDetailSettings>): true {
    this.remoteChange.set(false);
    this.change(settings);
    return true;
  }

  private change(settings: Partial<ListDetailSettings>): void {
    this.settings.update((present) => ({ ...present, ...settings }));
  }

  /** Nothing when the server refused; the form then says why. */
  private async send(request: DaoUpdateRequest): Promise<DaoUpdateResponse | undefined> {
    const { form, source } = this;
    form.processing.set(true);
    try {
      const answer = await source.update?.(request);
      if (answer?.success) return answer;
      const { dependendData, fieldErrors, globalErrors } = answer ?? {};
      log.w(`${request.requestType} refused`, globalErrors, fieldErrors, dependendData)();
      if (answer?.customFieldDefinitions?.size) this.showAdditions(answer.customFieldDefinitions);
      if (answer)
        form.errors.set(formErrors(form.content().fields, answer, (id) => this.nameOf(id), source.refusals));
    } catch (error) {
      log.reason(`${request.requestType}`, error)();
      const failure = error instanceof ApiClientError ? error : new ApiClientError('ApiError');
      // Trying again could make it twice.
      const isMaybeThere = request.requestType === 'Create' && failure.isConnectionFailure;
      const said = isMaybeThere
        ? { global: [{ message: 'form.maybeSaved' }] }
        : { global: [], request: failure };
      form.errors.set({ byField: new Map(), ...said });
    } finally {
      form.processing.set(false);
    }
    return undefined;
  }

  /** A single entity needs no name to be told apart. */
  private nameOf(id: EntityId): string | undefined {
    const { form, source } = this;
    const entity =
      form.multiselect() && form.objects().find((each) => String(source.getId(each)) === String(id));
    return entity ? source.nameOf?.(entity) : undefined;
  }

  /** With what has been entered, the entity has turned out to need other fields of the company's own. */
  private showAdditions(definitions: ReadonlyMap<string, CustomFieldDefinitions>): void {
    this.form.content.update((content) => ({
      ...content,
      fields: withCustomFields(this.source.fieldsOf(...content.objects), [[...definitions.values()]]),
    }));
  }

  private load(ids: readonly EntityId[], created: string | undefined) {
    this.loaded.set(false);
    this.isGone.set(false);
    this.error.set(undefined);
    return this.source
      .observe(ids)
      .pipe(
        askAgain((error) => {
          log.reason('The entities of a form could not be read', error)();
          this.error.set(error);
        }),
      )
      .subscribe((result) => this.take(result, ids, created));
  }

  private take(result: ListResult<Entity>, ids: readonly EntityId[], created: string | undefined): void {
    const { form, source } = this;
    const { list } = result;
    this.error.set(undefined);
    if (created !== undefined) {
      // Whoever has begun to write is not disturbed by changes to the template.
      if (this.loaded()) return;
      const [template] = ids.length ? list : [];
      const copy = template && source.copyOf(this.contentOf([template], result));
      this.show([copy ?? source.newInstance(created)], result);
      return;
    }
    this.isGone.set(!list.length);
    if (!list.length) return;
    // Whoever else has been deleted leaves the selection, which could not be saved with it.
    const found = new Set(list.map((entity) => String(source.getId(entity))));
    const present = ids.filter((id) => found.has(String(id)));
    if (present.length && present.length < ids.length) {
      this.change({ selectedIds: present });
      return;
    }
    const isOutdated = this.loaded() && form.modified() && form.isOutdatedBy(list);
    if (isOutdated && !form.processing()) this.remoteChange.set(true);
    this.show(list, result);
  }

  private show(objects: readonly Entity[], result: ListResult<Entity>): void {
    this.form.receive(this.contentOf(objects, result));
    this.form.settleActions();
    this.loaded.set(true);
  }

  private contentOf(
    objects: readonly Entity[],
    { customFieldsOf, security }: ListResult<Entity>,
  ): FormContent<Entity> {
    const { source } = this;
    const ids = objects.map((object) => source.getId(object));
    const added = ids.map((id) => customFieldsOf?.(id) ?? []);
    const fields = withCustomFields(source.fieldsOf(...objects), added);
    const shared = (listsOf: (id: EntityId | undefined) => readonly string[] | undefined) => {
      const [first, ...others] = ids.map(listsOf);
      const common = first?.filter((list) => others.every((lists) => lists?.includes(list)));
      return common && allowedFields(fields, common);
    };
    const may = (right: 'Write' | 'Delete') =>
      !!source.update && ids.every((id) => mayDo(right, security, id));
    return {
      fields,
      objects,
      allowedReadFields: shared((id) => security.getFieldListsFor(id)),
      allowedWriteFields: shared((id) => security.getWriteFieldListsFor(id)),
      editAllowed: may('Write'),
      deleteAllowed:
        may('Delete') && ids.every((id) => id === undefined || (source.isDeletable?.(id) ?? true)),
    };
  }
}
