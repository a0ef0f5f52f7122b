import type { AreaType } from '#ui/frame/contract/view-port';

/** What decides whether a step or a line of it concerns the user. */
export type Circumstance =
  'chat' | 'noChat' | 'rooms' | 'noRooms' | 'dashboard' | 'desktop' | 'browser' | 'touch' | 'pointer';
export type Situation = Readonly<Record<Circumstance, boolean>>;

export interface TourLine {
  /** Of a text in the translation files. */
  readonly key: string;
  readonly when?: readonly Circumstance[];
  /** Stands before the text: a control's icon, as in `icon icon-filter`, or a presence sign. */
  readonly sign?: string;
}

/** An app that a step needs. One that is open is used as it is; another one closes after the step. */
export interface StepApp {
  /** As in the `TypeRegistryService`. */
  readonly type: string;
  readonly area: AreaType;
  /** Used when it is open under this id. */
  readonly appId?: string;
  /** The frame looks for it under its own id, so the tour opens it under no other. */
  readonly keepsId?: boolean;
  /** What a popup opens at: the app with this id. */
  readonly anchorAppId?: string;
  /** For an app that can't open without them. */
  readonly settings?: unknown;
}

export interface TourStepDefinition {
  readonly id: string;
  readonly title: string;
  readonly lines: readonly TourLine[];
  readonly when?: Circumstance;
  /** The name that its element carries, unless it is the id. */
  readonly at?: string;
  /** Speaks of the window as a whole. */
  readonly everywhere?: boolean;
  /** A screen shows an example for it, which takes a moment. */
  readonly example?: boolean;
  /** Where the texts stand, seen from the element; whichever side has room, unless given. */
  readonly position?: 'Above' | 'Below' | 'Across';
  readonly app?: StepApp;
  /** They share its app. */
  readonly subSteps?: readonly TourStepDefinition[];
}

/** A step in its place. */
export interface TourStep extends TourStepDefinition {
  /** As in "3" or "3.1". */
  readonly order: string;
  readonly isSubStep: boolean;
}

/** What concerns the user, in one row; a step that is left out takes its sub-steps with it. */
export function loadTourSteps(
  steps: readonly TourStepDefinition[],
  situation: Situation,
): readonly TourStep[] {
  const fits = ({ when }: TourStepDefinition) => !when || situation[when];
  return steps.filter(fits).flatMap((step, index) => {
    const subSteps = (step.subSteps ?? []).filter(fits);
    return [
      { ...step, order: `${index + 1}`, isSubStep: false },
      ...subSteps.map((subStep, at) => ({
        ...subStep,
        app: step.app,
        order: `${index + 1}.${at + 1}`,
        isSubStep: true,
      })),
    ];
  });
}
