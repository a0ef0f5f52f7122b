import type { EntityId } from '#api/messages/envelope';
import type { EntityScreen } from '../contract/entity-screen';
import { InlineFieldType } from '../contract/field-types';
import { FieldDescriptionList } from '../contract/fields';

type Entity = Record<string, unknown> & { id?: EntityId; getClassName?(): string };
type Described = Pick<EntityScreen, 'entityName'> & {
  readonly fields: FieldDescriptionList;
  readonly subclasses?: readonly FieldDescriptionList[];
};

/** The entities of a screen: bare or wrapped in rows with what belongs to them, of one class or of several. */
export class EntityClasses {
  /** The field that holds the entity itself. */
  private readonly wrappedIn: string | undefined;
  private readonly known = new Map<string, FieldDescriptionList>();

  constructor(private readonly described: Described) {
    const { entityName, fields } = described;
    this.wrappedIn = fields.fieldDescriptions.find(
      ({ type }) => type instanceof InlineFieldType && type.type?.className === entityName,
    )?.fieldName;
  }

  entityIn(object: object): Entity {
    return ((this.wrappedIn && (object as Entity)[this.wrappedIn]) || object) as Entity;
  }

  /** Entities of different classes have in common what all of them have. */
  fieldsOf(...objects: readonly object[]): FieldDescriptionList {
    const [first = '', ...others] = new Set(
      objects.map((object) => this.entityIn(object).getClassName?.() ?? ''),
    );
    const className = others.length ? '' : first;
    const fields = this.known.get(className) ?? this.describe(className);
    this.known.set(className, fields);
    return fields;
  }

  create(className: string): object {
    const { fields } = this.described;
    const type = this.subclass(className)?.entityClass;
    if (!this.wrappedIn) return new (type ?? fields.entityClass!)();
    const wrapped = fields.byField.get(this.wrappedIn)?.type as InlineFieldType;
    return Object.assign(new fields.entityClass!(), { [this.wrappedIn]: new (type ?? wrapped.type!)() });
  }

  private subclass(className: string): FieldDescriptionList | undefined {
    return this.described.subclasses?.find(({ entityClass }) => entityClass?.className === className);
  }

  private describe(className: string): FieldDescriptionList {
    const { fields } = this.described;
    const subclass = this.subclass(className);
    if (!subclass || !this.wrappedIn) return subclass ?? fields;
    const descriptions = fields.fieldDescriptions.map((description) => {
      if (description.fieldName !== this.wrappedIn) return description;
      const { fieldListIncludes, nullAllowed } = description.type as InlineFieldType;
      return { ...description, type: new InlineFieldType(subclass, nullAllowed, fieldListIncludes) };
    });
    return new FieldDescriptionList(fields.entityClass, descriptions, fields.orderFields);
  }
}
