import type { Question } from '#ui/widgets/dialog';
import { inlineTypeOf } from '../contract/fields';
import type { FormState } from '../contract/form-state';
import { pathLabel } from '../fields/texts';
import { valueText, type Words } from '../table/value-text';

const maximumNames = 10;

/** Before several entities lose what their lists hold: it stood nowhere in the form, as it differs. */
export function replaceQuestion(form: FormState, words: Words): Question | undefined {
  const { texts } = words;
  const lost = [...form.edits().keys()].flatMap((path) => {
    const { replaced, type } = form.field(path);
    const values = replaced();
    if (!type || !values.length) return [];
    const isShort = values.length <= maximumNames && !inlineTypeOf(type);
    const names = isShort ? valueText(values, type, words) : '';
    return `${pathLabel(texts, form.content().fields, path)}: ${names || texts.getTranslation('form.title.several', values.length)}`;
  });
  if (!lost.length) return undefined;
  return {
    title: texts.getTranslation('form.replace.title'),
    about: lost.join('\n'),
    text: texts.getTranslation('form.replace.text', form.objects().length),
    confirm: texts.getTranslation('form.multiselect.Replace'),
    cancel: texts.getTranslation('form.discard.cancel'),
    tone: 'danger',
  };
}
