import type { Type } from '@angular/core';
import type { UserRight } from '#api/messages/roles';
import { type LinkType, linkTypeOf } from '../contract/content-link';
import type { Column, TableCell } from '../contract/entity-screen';
import {
  BooleanFieldType,
  CollectionFieldType,
  DateFieldType,
  type FieldType,
  LookupFieldType,
  NumberFieldType,
  StringFieldType,
} from '../contract/field-types';
import type { FieldDescriptionList } from '../contract/fields';
import { fieldLabel } from '../fields/texts';
import { readPath } from '../state/paths';
import { isEmptyValue } from '../state/values';
import { valueText, type Words } from './value-text';

/** A column, ready for the table. */
export interface TableColumn<Row extends object = object> {
  readonly id: string;
  readonly label: string;
  readonly value: (row: Row) => unknown;
  readonly text: (row: Row) => string;
  readonly cell?: Type<TableCell<Row>>;
  /** Without it, the list can't be sorted by this column. */
  readonly orderField?: string;
  readonly isFlag?: boolean;
  /** The text is an address or a number that can be used at once. */
  readonly link?: LinkType;
  /** The values are ids of such entities. */
  readonly className?: string;
  /** Without its title, nobody could tell what the text says. */
  readonly needsLabel?: boolean;
  readonly alignRight?: boolean;
  readonly width?: number;
  readonly onlyInTable?: boolean;
}

/** Those that the user may see, with all that follows from the descriptions of their fields. */
export function tableColumns<Row extends object>(
  columns: readonly (string | Column<Row>)[],
  fields: FieldDescriptionList,
  words: Words,
  hasRight: (right: UserRight) => boolean = () => true,
  rows: readonly Row[] = [],
): readonly TableColumn<Row>[] {
  return columns
    .map((column): Column<Row> => (typeof column === 'string' ? { field: column } : column))
    .filter(({ right }) => !right || hasRight(right))
    .flatMap((column) => {
      const { field, labelKey, value, cell, alignRight, width, onlyInTable, selfExplaining } = column;
      const description = fields.find(field);
      const type = column.type ?? (value ? undefined : description?.type);
      const link = type instanceof StringFieldType ? linkTypeOf(type.content?.contentType) : undefined;
      const read = value ?? ((row: Row) => readPath(row, description?.valuePath ?? field));
      const isFlag = type instanceof BooleanFieldType;
      const single = type instanceof CollectionFieldType ? type.valueType : type;
      const className = single instanceof LookupFieldType ? single.className : undefined;
      const isBlank = (row: Row) => (isFlag ? !read(row) : isEmptyValue(read(row), type));
      if (column.hideIfEmpty && rows.every(isBlank)) return [];
      return {
        id: field,
        label: labelKey
          ? words.texts.getTranslationIfExists(labelKey)
          : fieldLabel(words.texts, description ?? { labelKey: field }),
        value: read,
        text: (row) => valueText(read(row), type, words),
        cell,
        orderField: orderFieldOf(column, fields, type),
        isFlag,
        link,
        className,
        needsLabel: !(selfExplaining || className || link || type instanceof DateFieldType),
        alignRight: alignRight ?? type instanceof NumberFieldType,
        // A number that lacks its last digits looks like another one.
        width: width ?? (link === 'Tel' ? 144 : undefined),
        onlyInTable,
      };
    });
}

/** The order that somebody has given to columns; one that was not there then stays behind its declared neighbour. */
export function arrange(declared: readonly string[], arranged: readonly string[]): readonly string[] {
  return declared.reduce(
    (order, id, i) =>
      order.includes(id) ? order : order.toSpliced(order.indexOf(declared[i - 1] ?? '') + 1, 0, id),
    arranged,
  );
}

/** The server sorts by the name of another entity, not by its id. */
function orderFieldOf(
  { field, orderField }: Pick<Column<object>, 'field' | 'orderField'>,
  { orderFields }: FieldDescriptionList,
  type?: FieldType,
) {
  if (orderField !== undefined) return orderField || undefined;
  const name = type instanceof LookupFieldType ? field.replace(/Id$/, '.name') : field;
  // It sorts by the entity itself, whatever the rows wrap it in.
  const candidates = [name, name.slice(name.indexOf('.') + 1)];
  return candidates.find((candidate) => orderFields.includes(candidate));
}
