import type { Type } from '@angular/core';
import type { ApiClientService } from '#api/contract/api-client';
import type { IEntityQueryService, IEntityUpdateService } from '#api/contract/entities';
import type { AdvancedQueryOperator, DaoUpdateRequest } from '#api/messages/data-access';
import type { Content, EntityId } from '#api/messages/envelope';
import type { UserRight } from '#api/messages/roles';
import { EqualityHelper } from '#foundation/contract/equality';
import type { AppType } from '#ui/frame/contract/app-type';
import type { DropdownOption } from '#ui/frame/contract/popup';
import type { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { entityActionApp } from '../screen/action-app';
import { entityFilterApp } from '../screen/filter-app';
import type { FieldType } from './field-types';
import type { FieldDescriptionList } from './fields';
import type { FormState, Validator } from './form-state';
import { ListDetailSettings } from './list-details';

// biome-ignore lint/suspicious/noExplicitAny: stands where the screens of all entities meet
export type AnyEntity = any;

export type EntityService = new (
  api: ApiClientService,
) => IEntityQueryService & Partial<IEntityUpdateService>;

/** What one app of a screen shows: the list, a list to choose from, or the form. */
export interface EntityAppSettings<Filter = object> {
  readonly listDetailSettings: ListDetailSettings;
  readonly filter: Filter;
  /** New ones are made elsewhere. */
  readonly hideCreate?: boolean;
  /** What a new entity is called, as far as is known. */
  readonly createName?: string;
  /** Those that the user may not change can't be chosen. */
  readonly onlyWritable?: boolean;
}

/** A column of the list; just the field, unless there is more to say. */
export interface Column<Row, Path extends string = string> {
  readonly field: Path;
  /** Of its title; the one of the field, unless given. */
  readonly labelKey?: string;
  /** In place of the field's own value. */
  readonly value?: (row: Row) => unknown;
  /** Of that value, so that it is shown like a field. */
  readonly type?: FieldType;
  /** Shows the cell; it has the inputs of a `TableCell`. */
  readonly cell?: Type<TableCell<Row>>;
  /** By what the server sorts; found by itself for fields and the names of other entities. */
  readonly orderField?: string | false;
  readonly right?: UserRight;
  /** Such as the owner, while the list is not that of a single one. */
  readonly visible?: (filter: AnyEntity) => boolean;
  /** In pixels. */
  readonly width?: number;
  readonly alignRight?: boolean;
  /** Left out where the window is too narrow for a table. */
  readonly onlyInTable?: boolean;
  /** Tells what it says without its title, as a department does. */
  readonly selfExplaining?: boolean;
  /** Left out while no row has a value in it. */
  readonly hideIfEmpty?: boolean;
}

/** Something to do with a row, offered while the user is there. */
export interface RowAction {
  readonly labelKey: string;
  readonly iconCssClass: string;
  readonly click: () => void;
}

/** What a component for cells gets. */
export interface TableCell<Row = object> {
  readonly row: () => Row;
  readonly value: () => unknown;
}

/** How a choice looks. */
export type OptionEditType = 'Dropdown' | 'Radio' | 'RadioInline' | 'Buttons' | 'ButtonsDropdown';

/** A field of the form; just its name, unless there is more to say. */
export interface FormField<Entity extends object, Path extends string = string> {
  readonly field: Path;
  readonly labelKey?: string;
  /** Explains the field in a sentence below it. */
  readonly labelDescriptionKey?: string;
  readonly visible?: (form: FormState<Entity>) => boolean;
  readonly disabled?: (form: FormState<Entity>) => boolean;
  readonly multiline?: boolean;
  readonly password?: boolean;
  /** Texts that may well be meant. */
  readonly suggestions?: (form: FormState<Entity>) => readonly string[];
  /** The choices, where the type of the field doesn't tell them. */
  readonly options?: (form: FormState<Entity>) => readonly DropdownOption<unknown>[];
  readonly optionType?: OptionEditType;
  /** A control of the screen's own, which extends `FormFieldBase`, and what it asks for. */
  readonly component?: Type<unknown>;
  readonly inputs?: Readonly<Record<string, unknown>>;
  /** Of a list of inline entities: what is shown of each, in place of all its fields. */
  readonly rowFields?: readonly (string | FormField<AnyEntity>)[];
  /** Narrows the list to choose from, such as to the company chosen above; the filter of that entity's own screen. */
  readonly lookupFilter?: (form: FormState<Entity>) => object;
  /** Offers only what the user may change, such as the address books that take a new contact. */
  readonly onlyWritable?: boolean;
}

/** Entities of another kind that belong to the one in the form, such as the entries of a dial plan. */
export interface SubList<Entity extends object = AnyEntity> {
  readonly list: EntityApp;
  /** The filter of that list, which a new entry begins with as well. */
  readonly filter: (entity: Entity) => object;
  readonly hideCreate?: boolean;
  /** The one class that can be added here, where the entity has several. */
  readonly createOnly?: string;
  /** 10, unless several lists share a form. */
  readonly pageSize?: number;
}

/** Fields that belong together. A component stands for what is unusual; it injects the `FormStateDirective`. */
export interface FormGroup<Entity extends object, Path extends string = string> {
  readonly titleKey?: string;
  /** Groups with the same one stand on a tab of that name. */
  readonly tabKey?: string;
  /** While nobody edits, what is seldom looked at waits behind a button; its names have ".show" and ".hide" behind this. */
  readonly foldKeys?: string;
  /** May inject services. */
  readonly visible?: (form: FormState<Entity>) => boolean;
  readonly fields: readonly (Path | FormField<Entity, Path> | SubList<Entity> | Type<unknown>)[];
}

/** Something else that the server does with entities, offered in the menu of the form. */
export interface EntityAction<Entity extends object = AnyEntity> {
  /** Of its name, such as "Restart"; also the question, where one is asked. The server may send it as a text. */
  readonly labelKey: string;
  /** What it does, where its name does not tell; a ready text, too. */
  readonly labelDescriptionKey?: string;
  readonly iconCssClass?: string;
  readonly right?: UserRight;
  /** May inject services. */
  readonly visible?: (form: FormState<Entity>) => boolean;
  /** For as long as it is what people do next, it has a button of its own. */
  readonly isNext?: (form: FormState<Entity>) => boolean;
  /** Explains what is lost; the user is asked first, and always where it is for several entities. */
  readonly confirmKey?: string;
  /** What it has to know; it starts when that has been filled in. */
  readonly fields?: readonly ActionField<Entity>[];
  /** Where none of its fields is required by itself, but one of them is needed. */
  readonly isComplete?: (values: AnyEntity) => boolean;
  /**
   * Answers what went wrong, entity by entity; a failure of the whole request is thrown. The form shows the entities as
   * they were when the action was chosen. Until it first waits, it may inject services.
   */
  readonly run: (
    api: ApiClientService,
    ids: readonly EntityId[],
    form: FormState<Entity>,
    values: AnyEntity,
  ) => Promise<readonly ActionError[]>;
}

export interface ActionField<Entity extends object = AnyEntity> {
  readonly name: string;
  readonly type: FieldType;
  readonly labelKey?: string;
  readonly options?: (form: FormState<Entity>) => readonly DropdownOption<unknown>[];
  /** With what it begins. */
  readonly start?: (form: FormState<Entity>) => unknown;
  readonly visible?: (form: FormState<Entity>) => boolean;
  /** A control of its own, as in a `FormField`. */
  readonly component?: Type<unknown>;
}

export interface ActionError {
  readonly id?: EntityId;
  /** With what it did not work, where that is no entity. */
  readonly subject?: string;
  readonly messageKey: string;
}

/** A choice for those who have the right. */
export interface FilterOption extends DropdownOption<unknown> {
  /** Of a quick filter: the value is the id of the person who looks at the list. */
  readonly isOwnPerson?: boolean;
  readonly right?: UserRight;
  /** Of a quick filter: the name of the list while only these are shown. */
  readonly titleKey?: string;
}

/** A control of the filter menu. */
export interface FilterField<Filter> {
  readonly name: keyof Filter & string;
  readonly type: FieldType;
  /** The one of the field of that name, unless given. */
  readonly labelKey?: string;
  readonly right?: UserRight;
  readonly options?: readonly FilterOption[];
  readonly lookupFilter?: (filter: Filter) => object;
  /** Some conditions only mean something together with another one. */
  readonly visible?: (filter: Filter) => boolean;
  /** For what the server's own filter leaves out: how the field of that name is compared with the value. */
  readonly operator?: AdvancedQueryOperator;
}

/** The fields of a subclass, also where the entity is wrapped. */
type SubPath<Sub extends string> = Sub | `${string}.${Sub}`;

/**
 * A screen of the administration: the list of all entities of one kind, the form for one or several of them, and the
 * list from which other forms choose. Only what is unusual has to be said.
 */
export interface EntityScreen<
  Row extends object = object,
  RowPath extends string = string,
  Entity extends object = Row,
  Path extends string = RowPath,
  Filter extends object = object,
  Sub extends string = string,
> {
  /** The class of the entity; also where rows wrap it. */
  readonly entityName: string;
  readonly iconCssClass: string;
  /** Of the name of the list; that of its entry in the menu, unless given. */
  readonly titleKey?: string;
  readonly service: EntityService;
  readonly fields: FieldDescriptionList<Row, RowPath>;
  /** Where the form shows other objects than the list. */
  readonly details?: {
    readonly service: EntityService;
    readonly fields: FieldDescriptionList<Entity, Path>;
    /** For an entity of several classes: the fields of each, of which the form shows those that fit. */
    readonly subclasses?: readonly FieldDescriptionList<object, Sub>[];
  };

  /** By what rows are told apart and opened, where that is not the id of the entity. */
  readonly idOf?: (object: Row | NoInfer<Entity>) => EntityId | undefined;
  readonly columns: readonly (NoInfer<RowPath> | Column<Row, NoInfer<RowPath>>)[];
  /** Stands above the list and tells more about its rows; a component that injects the `ListController`. */
  readonly aboveList?: Type<unknown>;
  /** Nobody changes several of them at once. */
  readonly singleSelection?: boolean;
  /** Those that the server adds, as the first row tells them. */
  readonly moreColumns?: (row: Row) => readonly Column<Row>[];
  /** How the list begins. */
  readonly filter?: Filter;
  /** The part of the filter that is always at hand, as buttons above the list; the first one stands for all. */
  readonly quickFilter?: {
    readonly name: keyof NoInfer<Filter> & string;
    readonly options: readonly FilterOption[];
  };
  readonly filterFields?: readonly FilterField<NoInfer<Filter>>[];
  /** Also where the list is a part of a form, which has usually chosen what is in it. */
  readonly filtersInForms?: boolean;
  /** The request message that carries the filter to the server; forms may ask for more than lists. */
  readonly request?: (filter: NoInfer<Filter>, forForm: boolean) => Content;

  /** Stands above the form, whichever tab is open; a component that injects the `FormStateDirective`. */
  readonly head?: Type<unknown>;
  readonly form: readonly FormGroup<NoInfer<Entity>, NoInfer<Path | SubPath<Sub>>>[];
  /** Also of the fields that the rows of a list have: `timedDialplans.endDate`. */
  readonly customValidatorByFieldName?: {
    readonly [P in NoInfer<Path | SubPath<Sub>> | `${NoInfer<Path>}.${string}`]?: Validator<NoInfer<Entity>>;
  };
  /** What the server says without naming a field, by its own word: the field that it is about, and ours. */
  readonly refusals?: Refusals<NoInfer<Path>>;
  /**
   * What a new entity starts with, unless that is the usual; `name` is what somebody searched for in vain, for those who
   * have no plain `name`.
   */
  readonly newInstance?: (
    className: string,
    filter: NoInfer<Filter>,
    name?: string,
  ) => NoInfer<Entity> | undefined;
  /** As in a group, for the fields that the company has added. */
  readonly customFoldKeys?: string;
  /**
   * Whether a copy takes over a field of which the form doesn't tell it: what a component in place of fields changes, or
   * what only one entity can have, such as the hardware address of a phone.
   */
  readonly copied?: { readonly [P in NoInfer<Path | SubPath<Sub>>]?: boolean };
  /** Makes a new one with an app of its own, in place of the form. */
  readonly createWith?: AppType;
  /** The lists that people often need together with this one, by the ids of their entries in the menu. */
  readonly neighbours?: readonly string[];
  /** Inside the form that it belongs to, an entry opens below its row, ready to be changed. */
  readonly editInPlace?: boolean;
  /** The classes that can be created, where the entity has several. */
  readonly createNames?: readonly string[];
  /** More to choose from beside them. */
  readonly createVariants?: readonly CreateVariant[];
  /** For those who may change the row, in a list that is edited in place. May inject services. */
  readonly rowActions?: (row: NoInfer<Row>) => readonly RowAction[];
  readonly actions?:
    | readonly EntityAction<NoInfer<Entity>>[]
    | ((form: FormState<NoInfer<Entity>>) => readonly EntityAction<NoInfer<Entity>>[]);
  /** Not every entity, whatever rights there are. May inject services. */
  readonly deletable?: (id: EntityId) => boolean;
  /** What to think of before deleting; the key of a text. */
  readonly deleteNoticeKey?: (form: FormState<NoInfer<Entity>>) => string | undefined;
  /** The last word on what is saved. */
  readonly onBeforeUpdateSend?: (request: DaoUpdateRequest, form: FormState<NoInfer<Entity>>) => void;
  /** What kind a new one is, where its class doesn't tell; the key of a text. */
  readonly kindOf?: (entity: NoInfer<Entity>) => string | undefined;
  /** What the entity is called, where that is not its name. */
  readonly titleOf?: (entity: NoInfer<Entity>) => string | undefined;
}

export type Refusals<Path extends string = string> = Readonly<
  Record<string, { readonly field: Path; readonly messageKey: string }>
>;

/** A new entity of this class that begins as the filter says. */
export interface CreateVariant {
  readonly className: string;
  readonly labelKey: string;
  readonly filter: object;
}

/** Lets the compiler check a screen against its fields. */
export function entityScreen<
  Row extends object,
  RowPath extends string,
  Entity extends object = Row,
  Path extends string = RowPath,
  Filter extends object = object,
  Sub extends string = never,
>(screen: EntityScreen<Row, RowPath, Entity, Path, Filter, Sub>): EntityScreen {
  return screen as unknown as EntityScreen;
}

export interface EntityApp extends AppType<EntityAppSettings> {
  readonly entityName: string;
  readonly classes?: EntityAppOptions['classes'];
  readonly needsRoom?: boolean;
  /** There as soon as the app has been loaded. */
  screen?: EntityScreen;
}

export interface EntityAppOptions {
  readonly pageSize?: number;
  /** The time by which the list begins with the newest, until the user sorts otherwise. */
  readonly newestBy?: string;
  /** Has so many columns that the side bars give way in a narrow window; the user can bring them back. */
  readonly needsRoom?: boolean;
  /**
   * The classes of an entity that has several, each with the filter that leaves only its own: other entities refer to
   * them as well, such as to a `Person` in place of any `Contact`.
   */
  readonly classes?: Readonly<Record<string, object>>;
}

/** Names the app of a screen without importing it: `entityApp('Category', () => import('./categories').then(…))`. */
export function entityApp(
  entityName: string,
  loadScreen: () => Promise<EntityScreen>,
  { pageSize, newestBy, ...about }: EntityAppOptions = {},
): EntityApp {
  const app: EntityApp = {
    name: `${entityName}App`,
    entityName,
    ...about,
    createSettings: () => ({
      listDetailSettings: {
        ...ListDetailSettings.list(pageSize),
        orderFieldName: newestBy,
        orderFieldDescending: !!newestBy,
      },
      filter: {},
    }),
    similar: (open, wanted) =>
      ListDetailSettings.similar(open.listDetailSettings, wanted.listDetailSettings) &&
      EqualityHelper.equals(open.filter, wanted.filter),
    async load() {
      const [file, screen] = await Promise.all([import('../screen/entity-app.component'), loadScreen()]);
      app.screen = screen;
      return file.EntityAppComponent;
    },
  };
  return app;
}

/** Makes the apps known to the menu, to links, and to the fields of other forms. */
export function registerEntityApps(
  registry: TypeRegistryService,
  ...apps: readonly EntityApp[]
): readonly AppType[] {
  const types = [entityActionApp, entityFilterApp, ...apps] as readonly AppType[];
  registry.addAppType(...types);
  for (const type of apps) {
    const open = (listDetailSettings: ListDetailSettings, filter = {}) => ({
      type: type as AppType,
      settings: { listDetailSettings, filter } satisfies EntityAppSettings,
    });
    for (const [name, filter] of Object.entries({ [type.entityName]: {}, ...type.classes })) {
      registry.addEntity(name, {
        lookup: () => open(ListDetailSettings.lookup(type.classes?.[name] && name), filter),
        details: (selection) => open(ListDetailSettings.detailsFromSelection(selection)),
        popup: (ids) => open(ListDetailSettings.details(ids)),
      });
    }
  }
  return types;
}
