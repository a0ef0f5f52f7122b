/** The names of scripts change with their content; everything else is asked for again. */
export const cacheControlOf = (file: string) =>
  /-[\w-]{8}\.js$/.test(file) ? 'max-age=31536000, immutable' : 'no-cache';
