/*
 * Takes over the upgrade requests of an existing HTTP server. Each is checked while it is still a
 * bare connection, after a delay if one is set, and is either refused in plain HTTP or made a
 * socket attached to the session of the client its address names. From then on the socket's
 * messages go to the link, and the session writes through the object made by wrap().
 */
import type { Server as HttpServer, IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type RawData, type WebSocket, WebSocketServer } from 'ws';
import type { Server } from '../server';
import { binaryFormat, jsonFormat } from '../session/formats';
import type { Body } from '../session/frames';
import { findLogin } from './connection';
import { isAllowedOrigin, isOwnHost } from './origins';

/**
 * For example, /v2/api/websocket/abc?x=1&seq=12 gives the transport websocket, the client abc and
 * the number 12.
 */
const address = /^\/v2\/api\/(websocket|websocketprotobuf)\/([^/?]+)\/?(?:\?(?:.*&)?seq=(\d+))?/;

/** Leads each socket to its session, or refuses it before it opens: an open socket counts as a good one. */
export function acceptSockets(http: HttpServer, server: Server): void {
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: 4_000_000,
    // Browsers may drop a socket when they offered sub-protocols and none was chosen, so the first
    // is taken; false chooses none.
    handleProtocols: (offered) => [...offered][0] ?? false,
  });

  const accept = (request: IncomingMessage, line: Duplex, head: Buffer) => {
    const [, transport, uuid = '', received] = request.url?.match(address) ?? [];
    const client = server.clients.find(uuid);
    const refuse = (status: string) => refuseUpgrade(line, status);
    if (!isOwnHost(request.headers.host) || !isAllowedOrigin(request.headers.origin))
      return refuse('403 Forbidden');
    if (server.faults.refuseSockets) return refuse('503 Service Unavailable');
    if (!client) return refuse('404 Not Found');
    // A client that belongs to a login opens only for that very login object; one without a login
    // needs none.
    if (client.login && findSocketLogin(server, request) !== client.login) return refuse('401 Unauthorized');

    sockets.handleUpgrade(request, line, head, (socket) => {
      const format = transport === 'websocketprotobuf' ? binaryFormat : jsonFormat;
      // A seq of 0 stays 0, because the text "0" is truthy; only a missing one becomes undefined.
      const link = client.session.attach(wrap(socket), format, received ? Number(received) : undefined);
      socket.on('message', (data, binary) => link.receive(readData(data, binary)));
      socket.on('close', () => link.closed());
      socket.on('error', () => socket.terminate());
      if (client.cutAfter) server.clock.after(client.cutAfter, () => socket.terminate());
    });
  };
  http.on('upgrade', (request, line, head) => {
    const delay = server.faults.delays.get('websocket');
    if (!delay) return accept(request, line, head);
    // While the request waits, an error on the line without a listener would end the whole
    // process.
    line.on('error', () => line.destroy());
    server.clock.after(delay, () => line.destroyed || accept(request, line, head));
  });
}

/** Shells whose sockets carry no cookies offer the login's key as sub-protocol. */
function findSocketLogin(server: Server, { headers }: IncomingMessage) {
  return findLogin(server, headers.cookie) ?? server.logins.find(headers['sec-websocket-protocol']);
}

function refuseUpgrade(line: Duplex, status: string): void {
  // After an upgrade request Node hands over the bare connection, so the answer has to be spelled
  // out, down to the blank line that ends its headers.
  line.end(`HTTP/1.1 ${status}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`);
}

const wrap = (socket: WebSocket) => ({
  send: (frame: Body) => socket.send(frame),
  close: (code?: number, reason?: string) =>
    code === undefined ? socket.terminate() : socket.close(code, reason),
});

/**
 * In ws, text arrives as a Buffer too, so only the flag tells the two kinds apart.
 */
const readData = (data: RawData, binary: boolean): Body =>
  binary ? new Uint8Array(data as Buffer) : data.toString();
