import { computed, type Signal, signal, untracked, type WritableSignal } from '@angular/core';
import type { ApiClientError } from '#api/contract/api-client-error';
import { DaoUpdateFieldHint, type EntityDisplay } from '#api/messages/data-access';
import type { Remover } from '#foundation/contract/events';
import { CopyHelper } from '#foundation/copy';
import {
  CollectionFieldType,
  DateFieldType,
  type FieldType,
  I18nFieldType,
  InlineFieldType,
  MapFieldType,
} from '../contract/field-types';
import {
  type FieldDescription,
  type FieldDescriptionList,
  inlineTypeOf,
  withoutIndexes,
} from '../contract/fields';
import { ValidationErrorHelper, type ValidationErrors } from '../contract/validation';
import { holdsCustomFields } from './custom-fields';
import { isWritable } from './field-rights';
import { FieldState, type MultiselectAction } from './field-state';
import { readPath, splitAtIndex, withValueAt } from './paths';
import { checkValue, runValidator, type Validator } from './validate';
import { distinctValues, isEmptyValue, isSameValue, mergeValues } from './values';

export type FormStateMode = 'View' | 'Create' | 'Modify' | 'Delete';

/** What a form shows, and what the user may do with it. */
export interface FormContent<T extends object = object> {
  readonly fields: FieldDescriptionList;
  /** Several, to give them all the same values. */
  readonly objects: readonly T[];
  /** Without a set there is no restriction. */
  readonly allowedReadFields?: ReadonlySet<string>;
  readonly allowedWriteFields?: ReadonlySet<string>;
  readonly editAllowed?: boolean;
  readonly deleteAllowed?: boolean;
}

/** In words or by the key of a text; without either, the server gave no reason. */
export interface ServerError {
  readonly message?: string;
  readonly errorArgs?: readonly unknown[];
  /** The names of those that it is about, where several entities are changed. */
  readonly subjects?: readonly string[];
}

/** What the server refused. */
export interface FormErrors {
  readonly global: readonly ServerError[];
  readonly byField: ReadonlyMap<string, readonly ServerError[]>;
  /** Other entities that stand in the way. */
  readonly dependents?: readonly Pick<EntityDisplay, 'fullDisplay' | 'type'>[];
  /** The request itself failed. */
  readonly request?: ApiClientError;
}

/** What goes to the server; only the named fields of the entity count. */
export interface FormChanges<T> {
  readonly updateData: T;
  readonly updateFields: string[];
  readonly fieldHints?: Map<string, DaoUpdateFieldHint>;
}

/** What is written in a form and has a button of its own to save it, such as an entry of a list. */
export interface FormDraft {
  readonly tab: string;
  readonly isUnsaved: Signal<boolean>;
  /** What others have done to it meanwhile. */
  readonly news?: Signal<FormNews | undefined>;
  /** Over when the server has answered what was saved last. */
  answered?(): Promise<unknown>;
}

export interface FormNews {
  readonly message: string;
  /** It has been read. */
  close?(): void;
}

/** Where people find a field. */
export interface FieldPlace {
  readonly path: string;
  /** Of a form that has several. */
  readonly tab?: string;
  /** Has to be filled in, whatever the type of the field says. */
  readonly required?: boolean;
}

const noErrors: FormErrors = { global: [], byField: new Map() };

/**
 * An entity, or several, while somebody looks at them and changes them. Kept are only the changes, by field: whatever
 * arrives from the server meanwhile shows at once in all the others.
 */
export class FormState<T extends object = object> {
  readonly content: WritableSignal<FormContent<T>>;
  readonly objects = computed(() => this.content().objects);
  readonly multiselect = computed(() => this.objects().length > 1);

  readonly mode: Signal<FormStateMode> = computed(() => {
    const { editAllowed, deleteAllowed } = this.content();
    const mode = this.wantedMode();
    return (mode === 'Modify' && !editAllowed) || (mode === 'Delete' && !deleteAllowed) ? 'View' : mode;
  });
  /** Somebody was changing it, and has lost the right to it meanwhile. With the right, the changes come back. */
  readonly isBarred = computed(() => this.wantedMode() === 'Modify' && this.mode() === 'View');
  readonly modify = computed(() => this.mode() === 'Modify' || this.mode() === 'Create');
  /** One entity that exists, and nobody is about to change it. */
  readonly showsOne = computed(() => this.mode() === 'View' && !this.multiselect());
  readonly processing = signal(false);
  private readonly drafts = signal<ReadonlySet<FormDraft>>(new Set());
  /** The tabs on which one of them is unsaved. */
  readonly draftTabs = computed(
    (): ReadonlySet<string> =>
      new Set([...this.drafts()].flatMap(({ tab, isUnsaved }) => (isUnsaved() ? tab : []))),
  );
  readonly draftNews = computed(() => [...this.drafts()].flatMap(({ news }) => news?.() ?? [])[0]);
  /** From then on, every field shows what is wrong with it. */
  readonly submitAttempt = signal(false);
  readonly errors = signal<FormErrors>(noErrors);

  readonly edits = signal<ReadonlyMap<string, unknown>>(new Map());
  readonly actions = signal<ReadonlyMap<string, MultiselectAction>>(new Map());
  readonly refused = signal<ReadonlyMap<string, ValidationErrors>>(new Map());
  /** Of lists whose rows were moved: where each one stood before. New rows stood nowhere. */
  readonly origins = signal<ReadonlyMap<string, readonly (number | undefined)[]>>(new Map());
  readonly modified = computed(() => this.edits().size > 0);
  /** What the server has; of several entities, what they have in common. */
  readonly base: Signal<T> = computed(() => commonValues(this.content()));
  /** The same with the changes. */
  readonly current: Signal<T> = computed(() => {
    // What is to be added or taken away begins empty, whatever the entities have already.
    const lists = [...this.actions()].flatMap(([place, action]) =>
      action === 'Replace' ? [] : [[place, []] as const],
    );
    const changes = this.isBarred() ? [] : [...lists, ...this.edits()];
    return changes.reduce((entity, [place, value]) => this.with(entity, place, value), this.base());
  });

  private readonly shown = signal<ReadonlySet<readonly FieldPlace[]>>(new Set());
  /** The fields that somebody can see and put right, on whatever tab. */
  private readonly places = computed((): ReadonlyMap<string, FieldPlace> => {
    const places = new Map<string, FieldPlace>();
    for (const place of [...this.shown()].flat()) {
      const { tab, required } = places.get(place.path) ?? {};
      places.set(place.path, { ...place, tab: place.tab ?? tab, required: place.required || required });
    }
    return places;
  });
  /** All fields that say something is wrong with them, and where; one without a place can't be seen. */
  readonly wrong = computed((): ReadonlyMap<string, FieldPlace | undefined> => {
    const paths = new Set([
      ...this.places().keys(),
      ...Object.keys(this.customValidatorByFieldName).flatMap((path) => this.inRows(path)),
      ...this.refused().keys(),
      ...this.errors().byField.keys(),
    ]);
    const isWrong = (path: string) => {
      const field = this.field(path);
      return !!field.errors() || field.serverErrors().length > 0;
    };
    return new Map([...paths].filter(isWrong).map((path) => [path, this.places().get(path)]));
  });

  private readonly wantedMode = signal<FormStateMode>('View');
  private readonly fields = new Map<string, FieldState>();

  constructor(
    content: FormContent<T>,
    private readonly customValidatorByFieldName: Readonly<Partial<Record<string, Validator<T>>>> = {},
  ) {
    this.content = signal(content);
  }

  setMode(mode: FormStateMode): void {
    if (mode === 'View') this.forgetErrors();
    this.actions.set(new Map());
    this.wantedMode.set(mode);
  }

  /** Whoever changes a list, or a text in one language, undoes nothing that others have changed in it meanwhile. */
  receive(content: FormContent<T>): void {
    const [before, wasMultiselect] = [this.base(), this.multiselect()];
    this.content.set(content);
    if (wasMultiselect || this.multiselect()) return;
    for (const [place, mine] of this.edits()) {
      const type = this.typeAt(place);
      const [had, has] = [before, this.base()].map((object) => readPath(object, place));
      const merged = isSameValue(had, has, type) ? mine : mergeValues(type, mine, had, has);
      if (merged !== mine) this.write(place, '', merged);
    }
  }

  /** Whether others have changed what can be changed here. When somebody has last logged in is no such thing. */
  isOutdatedBy(objects: readonly T[]): boolean {
    const before = this.objects();
    const isOffered = ({ fieldName, type }: FieldDescription) =>
      !(type instanceof DateFieldType && type.time) || this.places().has(fieldName);
    const { allowedWriteFields, fields } = this.content();
    return singleFields(fields)
      .filter((field) => isWritable(allowedWriteFields, field.fieldName) && isOffered(field))
      .some(({ type, valuePath }) =>
        before.some(
          (old, i) => !isSameValue(readPath(old, valuePath), readPath(objects[i], valuePath), type),
        ),
      );
  }

  /** Back to what the server has. */
  resetAll(): void {
    this.edits.set(new Map());
    this.origins.set(new Map());
    this.actions.set(new Map());
    this.forgetErrors();
  }

  /** What was saved is what the server has, even before it says so. */
  adopt(): void {
    const isWhole = ([place]: readonly [string, unknown]) =>
      (this.actions().get(place) ?? 'Replace') === 'Replace';
    // A new password is no part of a user, so it isn't kept.
    const isKept = ([place]: readonly [string, unknown], object: T) =>
      (place.split(/[.[]/)[0] ?? '') in object;
    const edits = [...this.edits()].filter(isWhole);
    const objects = this.objects().map((object) =>
      edits
        .filter((edit) => isKept(edit, object))
        .reduce((saved, [place, value]) => this.with(saved, place, value), object),
    );
    this.content.update((content) => ({ ...content, objects }));
    this.resetAll();
  }

  field<Value = unknown>(path: string): FieldState<Value> {
    const field =
      this.fields.get(path) ?? untracked(() => new FieldState(this as unknown as FormState, path));
    this.fields.set(path, field);
    return field as FieldState<Value>;
  }

  value<Value = unknown>(path: string): Value | undefined {
    return readPath(this.current(), path) as Value | undefined;
  }

  /** True when nothing speaks against saving; otherwise the fields say what does. */
  check(): boolean {
    this.submitAttempt.set(true);
    this.errors.set(noErrors);
    return !this.wrong().size;
  }

  changes(): FormChanges<T> {
    const [base, edits] = [this.base(), this.edits()];
    // A new entity is sent with all that the form began with.
    const initial =
      this.mode() === 'Create'
        ? this.writable()
            .filter((description) => isGiven(description, readPath(base, description.valuePath)))
            .map(({ valuePath }) => valuePath)
        : [];
    const hints = [...this.actions()].filter(([place, action]) => action !== 'Replace' && edits.has(place));
    return {
      updateData: CopyHelper.deepCopy(this.current()),
      updateFields: [...new Set([...initial, ...edits.keys()])].map(withQuotes),
      fieldHints: hints.length
        ? new Map(hints.map(([place, action]) => [place, hintFor(action)]))
        : undefined,
    };
  }

  // For the fields

  /** Where the value of a field is kept: at a place of its own, or inside a list or map that is changed as a whole. */
  placeOf(path: string): readonly [place: string, inner: string] {
    const { fields } = this.content();
    const place = fields.find(path)?.type instanceof I18nFieldType ? `${path}_i18n` : path;
    const [root, inner] = splitAtIndex(place);
    const holder = inner && fields.find(root);
    return holder && holdsCustomFields(holder) ? [place, ''] : [root, inner];
  }

  write(place: string, inner: string, value: unknown): void {
    if (this.processing()) return;
    const type = this.typeAt(place);
    const present = readPath(this.current(), place) ?? (type instanceof MapFieldType ? new Map() : undefined);
    const next = withValueAt(present, inner, value);
    const isUnchanged =
      (this.actions().get(place) ?? 'Replace') === 'Replace'
        ? this.objects().every((object) => isSameValue(readPath(object, place), next, type))
        : isEmptyValue(next, type);
    if (isUnchanged) this.reset(place);
    else this.edits.update((edits) => new Map(edits).set(place, next));
    this.errors.update((errors) => ({ ...errors, byField: without(errors.byField, place) }));
  }

  reset(place: string): void {
    this.edits.update((edits) => without(edits, place));
    this.origins.update((origins) => without(origins, place));
  }

  /** Only what the user has chosen goes along: nothing that all have is to be taken away by the way. */
  setAction(place: string, action: MultiselectAction): void {
    const had = (readPath(this.base(), place) ?? []) as readonly unknown[];
    const chosen = (this.edits().get(place) ?? []) as readonly unknown[];
    const kept = action === 'Replace' && had.length ? [] : chosen.filter((value) => !had.includes(value));
    this.reset(place);
    this.actions.update((actions) => new Map(actions).set(place, action));
    if (kept.length) this.write(place, '', kept);
  }

  /** Once a single entity is left, its lists show whole what is to become of them. */
  settleActions(): void {
    if (this.multiselect()) return;
    const [actions, edits] = [this.actions(), this.edits()];
    this.actions.set(new Map());
    for (const [place, action] of actions) {
      const chosen = edits.get(place) as readonly unknown[] | undefined;
      if (action === 'Replace' || !chosen) continue;
      const others = ((readPath(this.base(), place) ?? []) as readonly unknown[]).filter(
        (value) => !chosen.includes(value),
      );
      this.write(place, '', action === 'Extend' ? [...others, ...chosen] : others);
    }
  }

  /** Where the server keeps a value that stands inside a list or a map; nowhere, if its row is new. */
  placeBefore(place: string, inner: string): string | undefined {
    const origins = this.origins().get(place);
    const [row, index] = /^\[(\d+)\]/.exec(inner) ?? [];
    if (!origins || row === undefined) return place + inner;
    const origin = origins[Number(index)];
    return origin === undefined ? undefined : `${place}[${origin}]${inner.slice(row.length)}`;
  }

  /** For as long as the fields can be seen, or at least found. */
  show(...places: readonly FieldPlace[]): () => void {
    this.shown.update((shown) => new Set(shown).add(places));
    return () => this.shown.update((shown) => new Set([...shown].filter((others) => others !== places)));
  }

  async draftsAnswered(): Promise<void> {
    await Promise.all([...this.drafts()].map((draft) => draft.answered?.()));
  }

  /** While it is unsaved, its tab stays, and nobody leaves the form by the way. The answer takes it out again. */
  addDraft(draft: FormDraft): Remover {
    this.drafts.update((drafts) => new Set(drafts).add(draft));
    return () => this.drafts.update((drafts) => new Set([...drafts].filter((other) => other !== draft)));
  }

  refuse(path: string, errors: ValidationErrors | undefined): void {
    this.refused.update((refused) => (errors ? new Map(refused).set(path, errors) : without(refused, path)));
  }

  forgetRefused(pathStart: string): void {
    for (const [path, field] of this.fields) if (path.startsWith(pathStart)) field.typed.set(undefined);
    this.refused.update((refused) => new Map([...refused].filter(([path]) => !path.startsWith(pathStart))));
  }

  validate(path: string): ValidationErrors | undefined {
    const { allowedWriteFields, fields } = this.content();
    if (!isWritable(allowedWriteFields, path)) return undefined;
    const description = fields.find(path);
    const [place, inner] = this.placeOf(path);
    // What several entities have already is not to be judged here.
    if (this.multiselect() && !this.edits().has(place)) return undefined;
    const current = this.current();
    const value = readPath(current, place + inner);
    const before = this.placeBefore(place, inner);
    const { inlinedIn } = description ?? {};
    const isAbsent = inlinedIn?.type.nullAllowed && isEmptyValue(readPath(current, inlinedIn.valuePath));
    const validator = this.customValidatorByFieldName[withoutIndexes(path)];
    const isMissing = this.places().get(path)?.required && isEmptyValue(value, description?.type);
    return ValidationErrorHelper.mergeValidationErrors(
      isMissing ? { required: true } : undefined,
      description && !isAbsent ? checkValue(value, description.type) : undefined,
      validator && runValidator(validator, value, current, path, before && readPath(this.base(), before)),
    );
  }

  private typeAt(place: string): FieldType | undefined {
    return this.content().fields.find(place.replace(/_i18n$/, ''))?.type;
  }

  /** A field of list entries stands in each of them. */
  private inRows(path: string): readonly string[] {
    const { inlinedIn: list } = this.content().fields.find(path) ?? {};
    if (!(list?.type instanceof CollectionFieldType)) return [path];
    const rows = this.value<readonly unknown[]>(list.valuePath) ?? [];
    return rows.map((_, i) => `${list.fieldName}[${i}]${path.slice(list.fieldName.length)}`);
  }

  private with(entity: T, place: string, value: unknown): T {
    const { fields } = this.content();
    return withValueAt(entity, place, value, (path) => {
      const type = fields.find(path)?.type;
      if (type instanceof MapFieldType) return new Map();
      return type instanceof InlineFieldType && type.type ? new type.type() : {};
    });
  }

  /** The single values that the user may write. */
  private writable(): readonly FieldDescription[] {
    const { fields, allowedWriteFields } = this.content();
    return singleFields(fields).filter(
      ({ fieldName, fieldLists, inlinedIn, unique }) =>
        (fieldLists.length || (inlinedIn && !unique)) && isWritable(allowedWriteFields, fieldName),
    );
  }

  private forgetErrors(): void {
    this.submitAttempt.set(false);
    this.forgetRefused('');
    this.errors.set(noErrors);
  }
}

const hintFor = (action: MultiselectAction) =>
  DaoUpdateFieldHint.of({ extendCollection: action === 'Extend', removeFromCollection: action === 'Remove' });

/** Neither the objects around fields nor what stands in each element of a list. */
const singleFields = ({ byField }: FieldDescriptionList): readonly FieldDescription[] =>
  [...byField.values()].filter(
    ({ type, inlinedIn }) => !(type instanceof InlineFieldType) && !isInList(inlinedIn),
  );

/** What comes along with an object, such as an address, is only worth a word where it is not as in any new one. */
function isGiven({ fieldLists, inlinedIn, type, valuePath }: FieldDescription, value: unknown): boolean {
  if (isEmptyValue(value, type)) return false;
  const inline = !fieldLists.length && inlinedIn && inlineTypeOf(inlinedIn.type)?.type;
  return !inline || !isSameValue(value, readPath(new inline(), valuePath.split('.').at(-1) ?? ''), type);
}

function isInList(outer: FieldDescription | undefined): boolean {
  return !!outer && (outer.type instanceof CollectionFieldType || isInList(outer.inlinedIn));
}

function commonValues<T extends object>({ fields, objects }: FormContent<T>): T {
  const [first, ...others] = objects;
  if (!first || !others.length) return first ?? ({} as T);
  const differs = ({ valuePath, type }: FieldDescription) =>
    distinctValues(
      objects.map((object) => readPath(object, valuePath)),
      type,
    ).length > 1;
  const shared = ({ valuePath }: FieldDescription) => {
    const [map, ...maps] = objects.map(
      (object) => (readPath(object, valuePath) ?? new Map()) as Map<string, unknown>,
    );
    return new Map(
      [...map!].filter(([name, value]) => maps.every((other) => isSameValue(other.get(name), value))),
    );
  };
  return singleFields(fields)
    .filter((field) => !field.custom && differs(field))
    .reduce(
      (common, field) =>
        withValueAt(common, field.valuePath, holdsCustomFields(field) ? shared(field) : undefined),
      first,
    );
}

/** The server tells the key of a map from the number of a row. */
const withQuotes = (place: string): string => place.replace(/\[(.*)\]$/, "['$1']");

function without<K, V>(map: ReadonlyMap<K, V>, key: K): ReadonlyMap<K, V> {
  if (!map.has(key)) return map;
  const rest = new Map(map);
  rest.delete(key);
  return rest;
}
