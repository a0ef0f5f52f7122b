type Ask = () => Promise<unknown>;

/** The best of several runs that take turns: the one that was compiled by then, and disturbed least. */
export async function compareSpeed(one: Ask, other: Ask, parallel: number): Promise<[number, number]> {
  const times: [number, number][] = [];
  for (let run = 0; run < 15; run++) times.push([await time(one, parallel), await time(other, parallel)]);
  const best = (index: 0 | 1) => Math.min(...times.map((pair) => pair[index]));
  return [best(0), best(1)];
}

/** Microseconds for each of many questions, of which `parallel` are always open. */
async function time(ask: Ask, parallel: number): Promise<number> {
  const questions = 4000;
  let left = questions;
  const start = performance.now();
  const askOn = async () => {
    while (left-- > 0) await ask();
  };
  await Promise.all(Array.from({ length: parallel }, askOn));
  return ((performance.now() - start) / questions) * 1000;
}
