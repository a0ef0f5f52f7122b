import type { EntityId } from '#api/messages/envelope';
import type { TranslateService } from '#foundation/contract/texts';
import { DateHelper } from '#foundation/format/dates';
import { NumberFormatHelper } from '#foundation/format/numbers';
import { inUsedLanguage } from '#foundation/i18n/locale';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import {
  BooleanFieldType,
  CollectionFieldType,
  DateFieldType,
  EnumFieldType,
  type FieldType,
  I18nFieldType,
  LookupFieldType,
  NumberFieldType,
} from '../contract/field-types';
import { isEmptyValue } from '../state/values';

export interface Words {
  readonly texts: TranslateService;
  /** Names of other entities. */
  readonly displays?: Pick<EntityDisplayService, 'get' | 'getCssIcon' | 'observeById'> | null;
}

/** A value as people read it, by the type of its field. */
export function valueText(value: unknown, type: FieldType | undefined, words: Words): string {
  if (type instanceof BooleanFieldType)
    return words.texts.getTranslation(value ? 'generic.yes' : 'generic.no');
  if (isEmptyValue(value, type)) return '';
  if (type instanceof CollectionFieldType)
    return [...(value as Iterable<unknown>)]
      .map((item) => valueText(item, type.valueType, words))
      .filter(Boolean)
      .join(', ');
  if (type instanceof LookupFieldType)
    return words.displays?.get(type.className, value as EntityId)?.fullDisplay ?? '';
  if (type instanceof EnumFieldType)
    return words.texts.getTranslationIfExists(type.enumMessageKeyPrefix + value);
  if (type instanceof I18nFieldType) return inUsedLanguage(value as ReadonlyMap<string, string>) ?? '';
  if (type instanceof NumberFieldType)
    return NumberFormatHelper.format(value as number, {
      minimumFractionDigits: type.content?.minFractionDigits,
      maximumFractionDigits: type.content?.maxFractionDigits,
    });
  if (type instanceof DateFieldType) return type.format(value as Date);
  return value instanceof Date
    ? DateHelper.formatDateTime(value)
    : String(value).trim().replaceAll('\n', ', ');
}
