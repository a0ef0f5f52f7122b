import type { TourKind } from './contract/tour';
import { generalTour, statusTour } from './steps/general';
import { smallTour } from './steps/small';
import type { TourStepDefinition } from './steps/step';

export { openTourPopup } from './popup/tour-popup.component';

export const tours: Readonly<Record<TourKind, readonly TourStepDefinition[]>> = {
  General: generalTour,
  Status: statusTour,
  Small: smallTour,
};
