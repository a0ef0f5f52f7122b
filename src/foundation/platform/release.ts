/** How this release of the user interface names itself. */
export const release = { codename: 'Linden', version: '2.4.65' } as const;
