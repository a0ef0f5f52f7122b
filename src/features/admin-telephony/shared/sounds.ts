import { FieldTypes } from '#ui/forms/contract/field-types';
import { key } from '#ui/forms/contract/fields';

/** Where a recording of an entity is. */
export const recording = {
  id: key,
  index: FieldTypes.IntNull(),
  mimeDocumentId: FieldTypes.LookupNull({ className: 'MimeDocument' }),
};

/** How the server treats a sound before it plays it. */
export const processing = {
  insertSilence: FieldTypes.IntNotNull({ min: 0 }),
  highpassFrequency: FieldTypes.IntNotNull({ min: 0 }),
  lowpassFrequency: FieldTypes.IntNotNull({ min: 0 }),
  dbfs: FieldTypes.FloatNull({ min: -7, max: -0.5 }),
};

export const processingControls = [
  { field: 'insertSilence', inputs: { unitKey: 'unit.seconds' } },
  { field: 'highpassFrequency', inputs: { unitKey: 'unit.hertz' } },
  { field: 'lowpassFrequency', inputs: { unitKey: 'unit.hertz' } },
  { field: 'dbfs', inputs: { unitKey: 'unit.decibel' } },
] as const;
