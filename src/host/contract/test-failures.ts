export const fail = () => {
  throw new Error('Test error');
};

/** Failures that nobody catches, to see what becomes of them in the log and in a report. */
export const testFailures = {
  error: () => void setTimeout(fail),
  rejection: () => void Promise.reject(new Error('Test rejection')),
  'rejection (2)': () => void (async () => fail())(),
};

export type TestFailure = keyof typeof testFailures;
