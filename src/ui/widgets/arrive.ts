/** What others have moved takes no click at first, as if it had just come: see the class `arrives`. */
export function arrive(element: Element): void {
  element.classList.remove('arrives');
  // The browser begins the animation anew only when it has seen it end.
  element.getBoundingClientRect();
  element.classList.add('arrives');
}

// What the user leaves and comes back to has not come anew.
document.addEventListener('animationend', ({ animationName, target }) => {
  if (animationName === 'arrive') (target as Element).classList.remove('arrives');
});

/** What has come to light in a place takes no click at first, either: `layer` holds what has gone from there, in this order. */
export function uncover({ height, left, top, width }: DOMRectReadOnly, layer: Element, zIndex = '-1'): void {
  if (!width) return;
  const cover = document.createElement('div');
  cover.className = 'covers';
  // In shares of the window, which may be zoomed.
  const across = (length: number) => `${(100 * length) / innerWidth}%`;
  const down = (length: number) => `${(100 * length) / innerHeight}%`;
  const place = { left: across(left), top: down(top), width: across(width), height: down(height) };
  Object.assign(cover.style, { ...place, zIndex });
  cover.addEventListener('animationend', () => cover.remove());
  layer.append(cover);
}
