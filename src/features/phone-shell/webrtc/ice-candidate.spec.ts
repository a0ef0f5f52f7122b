/*
 * Checks the parser for candidate lines and what becomes of lines without a place or without a
 * readable address. The table of addresses covers full and shortened IPv6, IPv4 inside IPv6, a
 * zone, and forms that must fail.
 */
import { expect, test } from 'vitest';
import { parseIceCandidateLine, toIceCandidate } from './ice-candidate';

const host = 'candidate:842163049 1 UDP 1677729535 192.168.0.12 46154 typ host';

test('a line of a host says where the phone can be reached', () => {
  expect(parseIceCandidateLine(host)).toEqual({
    candidate: host,
    foundation: '842163049',
    component: '1',
    protocol: 'UDP',
    priority: 1677729535,
    address: '192.168.0.12',
    port: 46154,
    type: 'host',
  });
});

test.each([
  ['fe80::1%en0', true],
  ['2001:db8::8a2e:370:7334', true],
  ['2001:db8:0:0:0:8a2e:370:7334', true],
  ['::1', true],
  ['::', true],
  ['1::', true],
  ['::ffff:192.0.2.128', true],
  ['64:ff9b::192.0.2.33', true],
  ['300.1.1.1', false],
  ['1::2::3', false],
  ['1:2:3', false],
  ['phone.local', false],
])('the address %s counts: %s', (address, counts) => {
  // The address stands in both positions, so each case tests the main and the related one; the
  // leading "a=" must do no harm.
  const line = `a=candidate:1 1 udp 1 ${address} 9 typ srflx raddr ${address} rport 12`;
  const found = parseIceCandidateLine(line);
  expect(found && [found.address, found.relatedAddress, found.relatedPort]).toEqual(
    counts ? [address, address, 12] : undefined,
  );
});

test('a candidate without a place ends the search, one without a readable line is still passed on', () => {
  expect(toIceCandidate({ candidate: host })).toBeNull();
  expect(toIceCandidate(undefined)).toBeNull();
  // A host name is no address for the parser, so the parsed fields are null while the line and its
  // place remain.
  const unreadable = { candidate: 'candidate:1 1 udp 1 phone.local 9 typ host', sdpMid: '0' };
  expect(toIceCandidate(unreadable)).toMatchObject({ ...unreadable, sdpMLineIndex: null, address: null });
});
