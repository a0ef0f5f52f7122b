type Ask = () => Promise<unknown>;

/** The middle of several runs that take turns, so that both meet the same conditions. */
export async function compareSpeed(one: Ask, other: Ask, parallel: number): Promise<[number, number]> {
  const times: [number, number][] = [];
  for (let run = 0; run < 9; run++) times.push([await time(one, parallel), await time(other, parallel)]);
  const middle = (index: 0 | 1) => times.map((pair) => pair[index]).sort((a, b) => a - b)[4]!;
  return [middle(0), middle(1)];
}

/** Microseconds for each of many questions, of which `parallel` are always open. */
async function time(ask: Ask, parallel: number): Promise<number> {
  const questions = 5000;
  let left = questions;
  const start = performance.now();
  const askOn = async () => {
    while (left-- > 0) await ask();
  };
  await Promise.all(Array.from({ length: parallel }, askOn));
  return ((performance.now() - start) / questions) * 1000;
}
