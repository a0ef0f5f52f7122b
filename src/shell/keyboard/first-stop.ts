/** What people want to reach at once marks itself as `data-first-stop`: a call that rings, before one that runs or waits. */
export const firstStop = (inside: ParentNode = document): HTMLElement | undefined =>
  ['ringing', 'running', 'waiting']
    .flatMap((state) => [...inside.querySelectorAll<HTMLElement>(`[data-first-stop="${state}"]`)])
    .find((element) => !element.closest('[inert]') && element.checkVisibility());
