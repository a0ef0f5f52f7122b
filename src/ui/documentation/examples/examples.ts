/** All that pages of the handbook can show live, by the name that they write in braces. */
export const examples: Readonly<Record<string, true>> = {};
