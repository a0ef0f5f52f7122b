/**
 * The host decides whether a window closes. The browser offers a page only one way to stay: to have the user asked.
 * That question goes to the host instead of the screen, and the page hears nothing until the answer is yes.
 *
 * Returns what the host calls before it lets the page go.
 */
export function watchCloseRequests(): () => void {
  let leaving = false;
  const leave = () => {
    leaving = true;
  };
  const { navigation } = globalThis as unknown as { navigation: EventTarget };
  navigation.addEventListener('navigate', (event) => {
    const { destination } = event as unknown as { destination: { sameDocument: boolean } };
    if (!destination.sameDocument) leave();
  });
  addEventListener(
    'beforeunload',
    (event) => {
      if (!leaving) {
        event.preventDefault();
        event.stopImmediatePropagation();
      }
      leaving = false;
    },
    true,
  );
  return leave;
}
