/** What a click gives the keyboard to. */
export const controls = 'button, a, input, select, textarea, label, summary, [tabindex], [contenteditable]';
