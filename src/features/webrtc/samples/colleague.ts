import { openBarePhone } from './bare-phone';

export interface Habits {
  readonly answersAfter?: number;
  readonly refuses?: boolean;
}

/** Somebody to call. */
async function begin(user: string, password: string, { answersAfter, refuses }: Habits): Promise<void> {
  const { phone, onRinging } = await openBarePhone(user, password);
  onRinging((id, type) => {
    if (refuses) void phone.reject(id, 'UserDecline', 'busy');
    else if (answersAfter !== undefined) setTimeout(() => phone.answerCall(id, type), answersAfter);
  });
}

const colleague = { begin };
export type Colleague = typeof colleague;
Object.assign(globalThis, { colleague });
