import type { Space } from '#ui/frame/contract/view-port';
import { FILL, spacesEqual } from '../geometry/space';

/** Styles to set; those without a value are removed. */
export type Styles = Readonly<Record<string, string | undefined>>;

/** What the style sheet gives every placed element. */
const commonZIndex = 10;

const px = (length: number | undefined) =>
  length === undefined || length === FILL ? undefined : `${length}px`;

function axis(start: number | undefined, end: number | undefined, size: number | undefined) {
  const taken = (start ?? 0) + (end ?? 0);
  const stretched = size === FILL || (size === undefined && start !== undefined && end !== undefined);
  const rest = taken === 0 ? '100%' : `calc(100% - ${taken}px)`;
  return {
    start: px(start),
    end: start === undefined ? px(end) : undefined,
    size: stretched ? rest : px(size),
  };
}

/** Boxes of placed elements include their paddings, as everywhere on the page. */
export function spaceToStyles(space: Space | undefined): Styles {
  if (!space) return hidden;
  const x = axis(space.left ?? space.marginLeft, space.right ?? space.marginRight, space.width);
  const y = axis(space.top ?? space.marginTop, space.bottom ?? space.marginBottom, space.height);
  return {
    display: undefined,
    visibility: undefined,
    left: x.start,
    right: x.end,
    width: x.size,
    top: y.start,
    bottom: y.end,
    height: y.size,
    'z-index': space.zIndex === commonZIndex ? undefined : space.zIndex?.toString(),
    position: space.position,
    'padding-left': px(space.paddingLeft),
    'padding-top': px(space.paddingTop),
    'padding-right': px(space.paddingRight),
    'padding-bottom': px(space.paddingBottom),
    'overflow-y': space.overflowY,
    'min-height': px(space.minHeight),
    'max-height': px(space.maxHeight),
  };
}

const hidden: Styles = { display: 'none' };

/** Laid out by its content but not seen, so that it can be measured. */
const measurable: Styles = {
  ...spaceToStyles({ position: 'fixed', left: 0, top: 0 }),
  visibility: 'hidden',
};

function setStyles({ style }: HTMLElement, styles: Styles): void {
  for (const [name, value] of Object.entries(styles)) {
    if (value === undefined) style.removeProperty(name);
    else style.setProperty(name, value);
  }
}

const placed = new WeakMap<HTMLElement, { readonly space: Space | undefined }>();

/** Touches the page only when the element goes somewhere else. */
export function placeElement(element: HTMLElement, space: Space | undefined): void {
  const last = placed.get(element);
  if (last && spacesEqual(last.space, space) && last.space?.overflowY === space?.overflowY) return;
  placed.set(element, { space });
  setStyles(element, spaceToStyles(space));
}

export function makeMeasurable(element: HTMLElement): void {
  placed.delete(element);
  setStyles(element, measurable);
}
