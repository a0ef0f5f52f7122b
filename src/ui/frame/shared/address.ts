/** Takes parameters that have done their work out of the page's address, so that no reload follows them again. */
export function forgetParameters(names: readonly string[]): void {
  const url = new URL(location.href);
  for (const name of names) url.searchParams.delete(name);
  history.replaceState(history.state, '', url);
}
