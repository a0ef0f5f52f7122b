/** Shows for a moment where the keyboard has gone. */
export function highlight(element: HTMLElement): void {
  const outlineOffset = '-2px';
  const frames = [
    { outline: '2px solid var(--accent)', outlineOffset },
    { outline: '2px solid transparent', outlineOffset },
  ];
  const last = element.getAnimations().find(({ id }) => id === 'flash');
  last?.cancel();
  element.animate(frames, { id: 'flash', duration: 1200, easing: 'ease-out' });
}
