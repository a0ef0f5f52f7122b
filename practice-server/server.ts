/*
 * Puts a whole practice server together and starts and stops it. The constructor fills the company
 * first, then builds calls, call centre and chat upon it, and last the query handlers and client
 * sessions that use them. The parts mostly work together through events: a changed call updates
 * presence, an ended one goes into the history, a changed login ends its sessions. Several parts
 * receive the server itself, so the order of construction matters. After that, start opens the
 * port and stop closes it again.
 */
import type { AddressInfo } from 'node:net';
import { type Clock, systemClock } from '#foundation/clock';
import { CallCenter } from './callcenter/call-center';
import { Callbacks } from './calls/callbacks';
import { DeskPhones } from './calls/desk-phones';
import { Directory } from './calls/directory';
import { CallEngine } from './calls/engine';
import { keepGreeting } from './calls/greeting';
import { Invitations } from './calls/guests';
import { refusalOf, showCall, whenFree } from './calls/presence';
import { Redirections } from './calls/redirections';
import { Chat } from './chat/chat';
import { followConferences } from './chat/conference-room';
import { addSampleChat } from './chat/sample';
import { createUsers } from './chat/users';
import { followContactLists } from './company/contact-lists';
import { addDocuments } from './company/documents';
import { followGroupLines } from './company/group-lines';
import { type Login, Logins } from './company/logins';
import { startPhones } from './company/phone-states';
import { createCompany } from './company/records';
import { followStaff } from './company/staff';
import { followGroups, followTeams } from './company/teams';
import { addTelephony } from './company/telephony';
import { holdConferences } from './conferences/conference';
import { createFaults, refusable } from './control/faults';
import type { EntityStore } from './entities/store';
import { FileStore } from './files/store';
import { remember } from './history/describe';
import { CallHistory } from './history/history';
import { addSampleCalls } from './history/sample';
import { createHttp } from './http/http';
import { acceptSockets } from './http/sockets';
import { Conversation } from './queries/conversation';
import { createHandlers } from './queries/handlers';
import { Clients } from './session/clients';

export interface ServerOptions {
  /** Any free one when it is 0. */
  readonly port: number;
  /** Folder of the built user interface. */
  readonly pages?: string;
  /** Every answer comes so many milliseconds late, as on a slow line. */
  readonly delay?: number;
  /**
   * Tests can pass a clock of their own; nearly everything here that waits or asks for the time is
   * given this one.
   */
  readonly clock?: Clock;
}

/** One running practice server: its company, who is connected, and what tests have switched on. */
export class Server {
  readonly clock: Clock;
  readonly pages?: string;
  readonly delay: number;
  readonly faults = createFaults();
  readonly logins: Logins;
  readonly company: EntityStore;
  readonly calls: CallEngine;
  readonly deskPhones: DeskPhones;
  readonly callCenter: CallCenter;
  readonly callbacks: Callbacks;
  readonly invitations = new Invitations();
  readonly history = new CallHistory();
  readonly files = new FileStore();
  readonly chat: Chat;
  readonly clients: Clients;
  readonly conversations = new Map<string, Conversation>();
  /**
   * Field initialisers run before the constructor's body, so clock, company and the rest are still
   * unset when createHttp receives the server.
   */
  private readonly http = createHttp(this);

  constructor(private readonly options: ServerOptions) {
    this.clock = options.clock ?? systemClock;
    this.pages = options.pages;
    this.delay = options.delay ?? 0;
    this.logins = new Logins(this.clock);
    this.company = createCompany(this.logins.accounts);
    addTelephony(this.company, this.files, this.clock.now());
    addDocuments(this.company, this.files, new Date(this.clock.now()));
    startPhones(this.company, this.clock.now());
    followGroups(this.company);
    followTeams(this.company);
    followGroupLines(this.company, this.clock);
    const directory = new Directory(this.company);
    this.calls = new CallEngine(this.clock, directory, (id) => refusalOf(this.company, id));
    this.calls.redirections = new Redirections(this.company, directory, this.clock);
    holdConferences(this.calls, this.clock);
    // The zero delay lets the change of presence finish before waiting calls are offered again.
    whenFree(this.company, () => this.clock.after(0, () => this.calls.ringWhoIsFree()));
    this.deskPhones = new DeskPhones(this.calls, this.clock);
    this.callCenter = new CallCenter(this.company, this.calls, this.deskPhones, this.clock, this.history);
    this.callbacks = new Callbacks(this);
    this.calls.onChange.on((call) => showCall(this.company, this.calls, call, this.clock.now()));
    addSampleCalls(this.history, this.calls.directory, this.clock.now());
    // Not every ended call leaves an entry: remember may give nothing, and then the history stays
    // as it is.
    this.calls.onEnd.on((call) => {
      keepGreeting(this, call);
      const past = remember(this.history.newId(), call);
      if (past) this.history.put(past);
    });
    this.chat = new Chat(this.clock, createUsers(this.logins.accounts), this.files);
    followConferences(this.chat, this.calls);
    // Set afterwards because the directory is needed for the calls long before the chat exists.
    directory.roomOf = (number) => this.chat.rooms.findByNumber(number)?.info.name;
    followStaff(this);
    followContactLists(this);
    // One set of handlers serves all clients, so what a handler holds in memory is shared between
    // their sessions. Each is wrapped with its path, by which faults are switched on.
    const handlers = new Map(
      [...createHandlers(this)].map(([path, handler]) => [path, refusable(this.faults, path, handler)]),
    );
    this.clients = new Clients(this.clock, (client) => {
      const conversation = new Conversation(client, handlers, (message, path) => {
        // A delay set for the path wins over the general one, even if it is 0: with a general 200
        // and 0 for the path, the message goes out at once.
        const delay = this.faults.delays.get(path) ?? this.delay;
        if (delay) this.clock.after(delay, () => client.session.send(message));
        else client.session.send(message);
      });
      // The entry lasts until the session ends; onEnd removes it before the conversation itself is
      // told.
      this.conversations.set(client.uuid, conversation);
      return {
        onMessage: (message) => conversation.onMessage(message),
        onEnd: () => {
          this.conversations.delete(client.uuid);
          conversation.onEnd();
        },
      };
    });
    this.logins.onChange.on((login) => this.endSessions(login));
    acceptSockets(this.http, this);
  }

  get port(): number {
    // There is an address only while the server listens, so port and url can't be read before
    // start has finished.
    return (this.http.address() as AddressInfo).port;
  }

  get url(): string {
    return `http://localhost:${this.port}/`;
  }

  async start(): Promise<this> {
    // A port that is taken is reported as an error event rather than through the callback, hence
    // the rejection.
    await new Promise<void>((resolve, reject) => {
      this.http.once('error', reject);
      // Nobody outside this machine should meet a server whose passwords everybody knows.
      this.http.listen(this.options.port, '127.0.0.1', resolve);
    });
    // Links to files need the address.
    addSampleChat(this.chat, this.url);
    return this;
  }

  /** What a session may do is settled at its start, so a login that changed needs a new one. */
  private endSessions(login: Login): void {
    // A login that is gone ends its sessions at once, while one that merely changed lets them
    // deliver what is still waiting.
    const loggedOut = !this.logins.find(login.key);
    for (const { session } of this.clients.all().filter((client) => client.login === login)) {
      if (loggedOut) session.end();
      else session.endWhenDelivered();
    }
  }

  async stop(): Promise<void> {
    this.clients.end(() => true);
    // The callback of close waits for open connections, so they are cut first; otherwise an idle
    // one could hold up stop.
    this.http.closeAllConnections();
    await new Promise((resolve) => this.http.close(resolve));
  }
}
