/** What does something when it is clicked. */
export const buttons = 'button, a, input, select, textarea, label, summary, [contenteditable]';
/** What a click gives the keyboard to. */
export const controls = `${buttons}, [tabindex]`;
