const tones = (look: string) => ['success', 'warning', 'danger'].map((tone) => `${look} tone-${tone}`);

export const buttonLooks = ['', 'btn-solid', 'btn-quiet', ...tones('btn-solid'), ...tones('btn-quiet')];
