import { execFile } from 'node:child_process';
import { homedir } from 'node:os';
import { dirname } from 'node:path';
import { getLogger } from '#foundation/contract/logging';
import type { ConfiguredCommand, ExternalAppConfig } from '../contract/external-app-config';
import type { HostSettings } from '../contract/host-settings';
import type { CallInfo } from '../contract/os-integration';

const log = getLogger('CallCommands');

const withoutBlanks = (number?: string) => number?.replace(/\s/g, '');

/**
 * The program and its arguments, each still one of its own: what a caller calls themselves can hold anything. Nothing,
 * when the call lacks what the command needs.
 */
export function replaceCommandPlaceholders(
  { executable = '', args = [] }: ConfiguredCommand,
  call: CallInfo,
  userDataPath: string,
  platform = process.platform,
): readonly string[] | undefined {
  const values: Readonly<Record<string, string | undefined>> = {
    appdata: dirname(userDataPath),
    destinationNumber: withoutBlanks(call.destinationNumber),
    destinationDisplayname: call.destinationDisplayName,
    sourceNumber: withoutBlanks(call.sourceNumber),
    sourceDisplayname: call.sourceDisplayName,
  };
  let complete = !!executable.trim();
  const fill = (text: string) => {
    const filled = new Set<string>();
    const template = platform === 'win32' ? text : text.replace('~', () => homedir());
    return template.replace(/%(\w+)%/g, (placeholder, name: string) => {
      if (!(name in values) || filled.has(name)) return placeholder;
      filled.add(name);
      if (!values[name]?.trim()) complete = false;
      return values[name]?.replace(/\p{Cc}/gu, ' ') ?? '';
    });
  };
  const command = [executable, ...args].map(fill).filter(Boolean);
  return complete ? command : undefined;
}

/** Batch files run in the command interpreter, where some characters do more than stand for themselves. */
export function batchArguments(command: readonly string[]): readonly string[] {
  // Within quotes only these still mean something; the long one expands to a single percent sign.
  const literal = (text: string) => `"${text.replaceAll('"', '""').replaceAll('%', '%%cd:~,%')}"`;
  return ['/d', '/s', '/v:off', '/c', `"${command.map(literal).join(' ')}"`];
}

/** Doesn't wait for the program, which may run as long as it likes. */
function start(command: readonly string[], failed: (command: string) => void): void {
  const [program = '', ...args] = command;
  const isBatch = process.platform === 'win32' && /\.(cmd|bat)$/i.test(program);
  const ended = (error: Error | null) => {
    if (!error) return;
    log.w(`The command ${program} failed`, error.name)();
    failed(command.join(' '));
  };
  if (isBatch) {
    const interpreter = process.env.ComSpec ?? 'cmd.exe';
    execFile(interpreter, batchArguments(command), { windowsVerbatimArguments: true }, ended);
  } else execFile(program, args, ended);
}

type Settings = Pick<
  HostSettings,
  | 'executeFileOnAllCallsEnabled'
  | 'executeFileOnOwnCallsEnabled'
  | 'executeFileOnOwnCallsAcceptedEnabled'
  | 'executeFileOnOwnCallsEndedEnabled'
>;

/** Starts what administrators have configured for calls, unless the user has switched it off. */
export class CallCommands {
  config: ExternalAppConfig = {};
  settings: Settings = {};

  constructor(
    private readonly userDataPath: string,
    private readonly failed: (command: string) => void,
    private readonly run = start,
  ) {}

  /** Windows ask once, and the user may switch a command on again at any time. */
  isSendCallInfoToHost(): 'own' | 'all' | undefined {
    const { config } = this;
    const isSet = (command: ConfiguredCommand | undefined) => !!command?.executable?.trim();
    if (isSet(config.executeFileOnIncomingAllCalls)) return 'all';
    const own = [
      config.executeFileOnIncomingOwnCalls,
      config.executeFileOnOwnCallsAccepted,
      config.executeFileOnOwnCallsEnded,
    ];
    return own.some(isSet) ? 'own' : undefined;
  }

  sendCallInfoToHost(call: CallInfo): void {
    for (const command of this.commandsFor(call)) {
      const filled = replaceCommandPlaceholders(command, call, this.userDataPath);
      if (filled) this.run(filled, this.failed);
    }
  }

  private commandsFor({ own, incoming, accepted, closed }: CallInfo): readonly ConfiguredCommand[] {
    const { config, settings } = this;
    const ringing = incoming && !accepted && !closed;
    const commands = [
      [own && closed, config.executeFileOnOwnCallsEnded, settings.executeFileOnOwnCallsEndedEnabled],
      [
        own && accepted && !closed,
        config.executeFileOnOwnCallsAccepted,
        settings.executeFileOnOwnCallsAcceptedEnabled,
      ],
      [own && ringing, config.executeFileOnIncomingOwnCalls, settings.executeFileOnOwnCallsEnabled],
      [ringing, config.executeFileOnIncomingAllCalls, settings.executeFileOnAllCallsEnabled],
    ] as const;
    return commands.flatMap(([fits, command, enabled = true]) => (fits && enabled && command ? command : []));
  }
}
