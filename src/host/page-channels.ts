/** Between the preload script and the host, until the page's port takes over. */
export const pagePortChannel = 'page-port';
export const captureSourcesChannel = 'capture-sources';
export const chosenSourceChannel = 'chosen-source';
