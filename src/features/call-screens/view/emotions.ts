interface CallEmotion {
  /** As it travels to the others. */
  readonly emotion: number;
  readonly icon: string;
  readonly labelKey: string;
}

/** What people say without a word. */
export const emotions: readonly CallEmotion[] = [
  { emotion: 0, icon: '👍', labelKey: 'activecall.emotion.0' },
  { emotion: 1, icon: '👎', labelKey: 'activecall.emotion.1' },
  { emotion: 2, icon: '❤️', labelKey: 'activecall.emotion.2' },
  { emotion: 3, icon: '👏', labelKey: 'activecall.emotion.3' },
];

export const emotionMsecs = 5000;

export const emotionSign = (shown: number | undefined) =>
  emotions.find(({ emotion }) => emotion === shown)?.icon;
