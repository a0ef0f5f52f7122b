import { execFile } from 'node:child_process';
import type { ContactProgram } from './program-driver';

/** Runs a program and answers what it prints. */
export type ProgramRunner = (program: string, args: readonly string[]) => Promise<string>;

/** The user may have to answer a question first, and tens of thousands of contacts take a while, and room. */
const limits = { timeout: 10 * 60_000, maxBuffer: 512 * 2 ** 20, windowsHide: true };

const runProgram: ProgramRunner = (program, args) =>
  new Promise((resolve, reject) => {
    execFile(program, args, limits, (error, output, errors) =>
      // Not the message of the error, which repeats the whole script.
      error ? reject(new Error(`No access to contacts: ${errors.trim() || error.code}`)) : resolve(output),
    );
  });

interface Scripts extends Pick<ContactProgram, 'driverName' | 'name'> {
  /** What runs the scripts, and how it takes them. */
  readonly program: string;
  readonly args: (script: string) => readonly string[];
  readonly checkAccess: string;
  /** Prints the folders as JSON. */
  readonly readContacts: string;
}

/** A program that the system lets us ask by scripts. */
export function scriptedProgram(scripts: Scripts, run = runProgram): ContactProgram {
  const { driverName, name, program, args } = scripts;
  return {
    driverName,
    name,
    checkAccess: () => run(program, args(scripts.checkAccess)),
    readContacts: async () => {
      const output = await run(program, args(scripts.readContacts));
      // What a contact doesn't have is null there.
      return JSON.parse(output, (_key, value) => value ?? undefined);
    },
  };
}
