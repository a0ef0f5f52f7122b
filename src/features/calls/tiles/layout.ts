/** Where each participant of a call has its picture; all sizes are in pixels. */
export interface Rect {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export const emptyRect: Rect = { x: 0, y: 0, width: 0, height: 0 };

/** Either all pictures alike, or one large beside a strip of the others. */
export type VideoLayoutMethod =
  | 'Grid'
  | 'PreferColumns'
  | 'Focus'
  | 'FocusParticipantsBottom'
  | 'FocusParticipantsTop'
  | 'FocusExperimental';

export interface VideoLayoutRequest {
  readonly method: VideoLayoutMethod;
  readonly availableWidth: number;
  readonly availableHeight: number;
  /** In the order of their pictures. */
  readonly participantIds: readonly string[];
  readonly gap: number;

  readonly focusParticipantId?: string;
  /** The share of the one in the focus. */
  readonly focusParticipantPercentage: number;
  readonly focusSeparatorWidth: number;
  /** The strip floats above the one in the focus, who has all the room. */
  readonly focusParticipantsHover: boolean;
  /** The one in the focus is in the strip, too. */
  readonly duplicateFocusPerson: boolean;
  readonly preferredAspectRatio: '16:9' | '4:3';
  readonly scrollbarWidth?: number;
}

export interface VideoLayoutResult {
  readonly width: number;
  readonly height: number;
  /** Those in the strip count from its corner; a second picture has `duplicateKey` as key. */
  readonly rectByParticipantId: ReadonlyMap<string, Rect>;
  readonly participantFocused?: string;
  readonly participantsAreaSeparator?: Rect;
  readonly participantsArea?: Rect;
}

export const duplicateKey = (participantId: string) => `${participantId}-focused`;

type Optional = 'gap' | 'focusParticipantPercentage' | 'focusSeparatorWidth';

/** Completes a request, and corrects what an older version or another call has left in it. */
export function videoLayoutRequest(
  wanted: Partial<VideoLayoutRequest> & Pick<VideoLayoutRequest, 'availableWidth' | 'availableHeight'>,
): VideoLayoutRequest {
  const { method = 'Grid', participantIds = [], focusParticipantId: focus } = wanted;
  const number = (field: Optional, standard: number) =>
    Number.isFinite(wanted[field]) ? (wanted[field] as number) : standard;
  const percentage = number('focusParticipantPercentage', 75);
  const needsFocus = ['Focus', 'FocusParticipantsBottom', 'FocusParticipantsTop'].includes(method);
  const known = participantIds.find((id) => id === focus);
  return {
    focusParticipantsHover: false,
    duplicateFocusPerson: false,
    preferredAspectRatio: '16:9',
    ...wanted,
    method,
    participantIds,
    availableWidth: Math.max(Math.floor(wanted.availableWidth), 0),
    availableHeight: Math.max(Math.floor(wanted.availableHeight), 0),
    gap: number('gap', 4),
    focusParticipantId: known ?? (needsFocus ? participantIds[0] : undefined),
    focusParticipantPercentage: needsFocus ? Math.min(Math.max(percentage, 10), 90) : percentage,
    focusSeparatorWidth: number('focusSeparatorWidth', 4),
  };
}

const compared = [
  'availableWidth',
  'availableHeight',
  'gap',
  'method',
  'focusParticipantId',
  'focusParticipantPercentage',
  'focusSeparatorWidth',
  'focusParticipantsHover',
  'duplicateFocusPerson',
] as const;

/** Whether the pictures can stay where they are; who sits where is no reason to move everybody. */
export function isSameRequest(a: VideoLayoutRequest, b: VideoLayoutRequest): boolean {
  const ids = new Set(a.participantIds);
  return (
    compared.every((field) => a[field] === b[field]) &&
    ids.size === new Set(b.participantIds).size &&
    b.participantIds.every((id) => ids.has(id))
  );
}

export function participantsAreaScroll({ participantsArea: area, ...result }: VideoLayoutResult): boolean {
  const bottom = (area?.y ?? 0) + result.height;
  return !!area && [...result.rectByParticipantId.values()].some(({ y, height }) => y + height > bottom);
}

/** How a separator moved by the pointer changes the share of the one in the focus, in points. */
export type MoveSeparator = (
  pointer: { readonly x: number; readonly y: number; readonly movementX: number; readonly movementY: number },
  area: Rect,
  separatorWidth: number,
) => number | undefined;
