import { execFile } from 'node:child_process';
import type { ContactFolder } from './program-driver';

/** Runs a program and answers what it prints. */
export type ProgramRunner = (program: string, args: readonly string[]) => Promise<string>;

/** Tens of thousands of contacts take a while, and room. */
const limits = { timeout: 10 * 60_000, maxBuffer: 512 * 2 ** 20, windowsHide: true };

const runProgram: ProgramRunner = (program, args) =>
  new Promise((resolve, reject) => {
    execFile(program, args, limits, (error, output, errors) =>
      // Not the message of the error, which repeats the whole script.
      error ? reject(new Error(`No access to contacts: ${errors.trim() || error.code}`)) : resolve(output),
    );
  });

export async function readByScript(
  program: string,
  args: readonly string[],
  run = runProgram,
): Promise<readonly ContactFolder[]> {
  return JSON.parse(await run(program, args));
}
