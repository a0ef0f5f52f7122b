/** What others have moved takes no click at first, as if it had just come: see the class `arrives`. */
export function arrive(element: Element): void {
  element.classList.remove('arrives');
  // The browser begins the animation anew only when it has seen it end.
  element.getBoundingClientRect();
  element.classList.add('arrives');
}
