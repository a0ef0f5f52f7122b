import type { TranslateService } from '#foundation/contract/texts';
import type { Question } from '#ui/widgets/dialog';

/** Before something else takes the place of what somebody is changing. */
export const discardQuestion = (texts: Pick<TranslateService, 'getTranslation'>): Question => ({
  title: texts.getTranslation('form.discard.title'),
  text: texts.getTranslation('form.discard.text'),
  confirm: texts.getTranslation('form.discard.confirm'),
  cancel: texts.getTranslation('form.discard.cancel'),
  tone: 'danger',
});
