import { expect, it } from 'vitest';
import { readJson } from '../codec/json';
import { CallSignal } from './call-signals';

it('a call answers by itself only when the signal says after how long', () => {
  const read = (json: object) => readJson(CallSignal, json)?.autoAnswerSeconds;
  expect([read({}), read({ aa: null }), read({ aa: 0 })]).toEqual([-1, -1, 0]);
  expect(CallSignal.deepCopy({})?.autoAnswerSeconds).toBe(-1);
});
