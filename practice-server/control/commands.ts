import { ApiConverterService } from '#api/codec/api-converter-service';
import type { TransportMethod } from '#api/contract/connection';
import type { Content } from '#api/messages/envelope';
import { type CallCommands, createCallCommands } from '../calls/commands';
import { type ChatCommands, createChatCommands } from '../chat/commands';
import { changeOften } from '../company/growth';
import { people } from '../company/people';
import { type PhoneState, setPhoneState } from '../company/phone-states';
import type { Server } from '../server';
import type { Client } from '../session/clients';
import { createFaults, type PageFault } from './faults';

/** Whose clients a command means; everybody's when no user is named. */
interface Whom {
  readonly user?: string;
}

/** Everything that tests can bring about, by name. */
export interface Commands extends CallCommands, ChatCommands {
  /** Closes the sockets; without a code the lines are cut. */
  cutSockets(options: Whom & { readonly code?: number; readonly reason?: string }): void;
  /** New sockets find no server, until told otherwise. */
  refuseSockets(options: { readonly refuse: boolean }): void;
  withholdAcks(options: Whom & { readonly withhold: boolean }): void;
  skipNumber(options: Whom): void;
  repeatMessages(options: Whom): void;
  /** Sends a frame as it stands, such as `{"error":"…"}`. */
  sendFrame(options: Whom & { readonly frame: string }): void;
  endSessions(options: Whom): void;
  /** Logs people out from afar; their clients learn it at once. */
  endLogins(options: Whom): void;
  /** Every login gets this error, until none is given. */
  refuseLogins(options: { readonly error?: string }): void;
  /** An administrator takes a right from somebody, or gives it back. */
  allow(options: { readonly user: string; readonly right: string; readonly allowed: boolean }): void;
  startPasswordReset(options: { readonly user: string }): { readonly id: string };
  offerTransports(options: { readonly names: readonly TransportMethod[] }): void;
  /** Dresses the server, or one of its tenants. */
  setBranding(options: { readonly tenant?: number; readonly branding: object }): void;
  /** Requests for the page, such as "/v2/branding/branding.json", go wrong; or right again when nothing is given. */
  answerPage(options: PageFault & { readonly path: string }): void;
  /** Answers of the path come that much later; of "websocket", every socket opens later. */
  delay(options: { readonly path: string; readonly msecs: number }): void;
  /** Requests to the path are refused, or only those with a content such as "ChatRequestHistoryContent". */
  refuse(options: { readonly path: string; readonly content?: string; readonly refuse: boolean }): void;
  /** Whatever was refused, delayed or answered wrongly works again. */
  recover(options: object): void;
  /** Gives every subscriber of the path a content, in its JSON form. */
  push(options: Whom & { readonly path: string; readonly content: unknown }): void;
  /** What colleagues see of somebody's phones; the rest stays as it is. */
  changePhone(options: { readonly user: string; readonly state: PhoneState }): void;
  /** Colleagues begin and end calls, leave and come back, together so many times a second. */
  changePresence(options: { readonly perSecond: number }): void;
  clients(options: Whom): readonly {
    readonly user?: string;
    readonly connected: boolean;
    readonly subscriptions: number;
  }[];
}

export function createCommands(server: Server): Commands {
  const { clients, logins, faults } = server;
  const userOf = ({ login }: Client) => login?.account.user.userName;
  const chosen = ({ user }: Whom) => clients.all().filter((client) => !user || userOf(client) === user);
  const sessions = (whom: Whom) => chosen(whom).map(({ session }) => session);

  return {
    ...createCallCommands(server),
    ...createChatCommands(server),
    cutSockets(options) {
      for (const session of sessions(options)) session.cut(options.code, options.reason);
    },
    refuseSockets({ refuse }) {
      faults.refuseSockets = refuse;
    },
    withholdAcks(options) {
      for (const session of sessions(options)) session.withholdAcks = options.withhold;
    },
    skipNumber(options) {
      for (const session of sessions(options)) session.skipNumber();
    },
    repeatMessages(options) {
      for (const session of sessions(options)) session.repeat();
    },
    sendFrame(options) {
      for (const session of sessions(options)) session.sendRaw(options.frame);
    },
    endSessions(options) {
      for (const session of sessions(options)) session.end();
    },
    endLogins(options) {
      for (const { login } of chosen(options)) if (login) logins.end(login);
    },
    refuseLogins({ error }) {
      faults.refuseLogin = error;
    },
    allow({ user, right, allowed }) {
      const account = logins.findAccount(user)!;
      const others = (account.user.userRights ?? []).filter((one) => one !== right);
      logins.changeRights(account, allowed ? [...others, right] : others);
    },
    startPasswordReset({ user }) {
      return { id: logins.startPasswordReset(logins.findAccount(user)!) };
    },
    offerTransports({ names }) {
      faults.transports = names;
    },
    setBranding({ tenant, branding }) {
      faults.branding.set(`${tenant ?? ''}`, branding);
    },
    answerPage({ path, ...fault }) {
      faults.pages.set(path, fault);
    },
    delay({ path, msecs }) {
      faults.delays.set(path, msecs);
    },
    refuse({ path, content, refuse }) {
      if (refuse) faults.refusals.set(path, content);
      else faults.refusals.delete(path);
    },
    recover() {
      Object.assign(faults, createFaults());
    },
    push(options) {
      const content = new ApiConverterService().fromJson(options.content) as Content;
      for (const { uuid } of chosen(options)) {
        for (const exchange of server.conversations.get(uuid)?.subscriptions(options.path) ?? [])
          exchange.answer(content);
      }
    },
    changePhone({ user, state }) {
      const person = people.find(({ first }) => first.toLowerCase() === user)!;
      setPhoneState(server.company, person, state, server.clock.now());
    },
    changePresence({ perSecond }) {
      changeOften(server, perSecond);
    },
    clients: (options) =>
      chosen(options).map((client) => ({
        user: userOf(client),
        connected: client.session.connected,
        subscriptions: server.conversations.get(client.uuid)?.subscriptions().length ?? 0,
      })),
  };
}
