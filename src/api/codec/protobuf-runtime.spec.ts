import { loadSync } from 'protobufjs';
import { expect, it } from 'vitest';
import { ActiveCall, CallParticipant, ConferenceEndPoint } from '../messages/active-calls';
import {
  CallSendQueryContent,
  CallSignal,
  StreamDescriptor,
  WebRtcCallStatistics,
  WebRtcStreamStatistics,
} from '../messages/call-signals';
import { AutomaticCallbackRequest } from '../messages/callbacks';
import { AdvancedQueryField } from '../messages/data-access';
import { Query } from '../messages/envelope';
import { PersonPhoneStatusList, PersonPhoneStatusUpdate } from '../messages/phone-status';
import { readMessage, writeMessage } from './binary';
import type { Message, MessageClass } from './message';
import { ProtobufApiMessageConverter } from './protobuf-api-message-converter';
import { Reader, Writer } from './wire';

const schema = loadSync('src/api/codec/representative.proto');

/** As the schema's own runtime sees the bytes. */
const seenByOthers = (type: string, bytes: Uint8Array) =>
  schema.lookupType(type).toObject(schema.lookupType(type).decode(bytes), { longs: Number, enums: String });

const writtenByOthers = (type: string, value: object) =>
  schema.lookupType(type).encode(schema.lookupType(type).fromObject(value)).finish();

const converter = new ProtobufApiMessageConverter();

it.each([
  [
    'a signal in its envelope',
    Query.of({
      queryId: '7_1',
      path: '/call/send',
      content: CallSendQueryContent.of({
        dialogId: 'd',
        callSignal: CallSignal.of({
          sdp: 'ä'.repeat(200),
          streamDescriptorPerMid: new Map([['0', StreamDescriptor.of({ streamType: 'Video' })]]),
        }),
        callStatistics: WebRtcCallStatistics.of({
          callStreamStatistics: new Map([
            [-5, WebRtcStreamStatistics.of({ timestampInFractionalMsecsSinceEpoch: 0.25, goodPackets: 0 })],
          ]),
        }),
      }),
    }),
    {
      queryId: { text: '7_1' },
      queryContent: {
        query: { path: '/call/send', subscribe: false },
        last: true,
        content: {
          callSendQueryContent: {
            dialogId: 'd',
            callSignal: {
              autoAnswerSeconds: -1,
              sdp: 'ä'.repeat(200),
              streamDescriptorPerMid: { elements: { 0: { streamType: 'Video', stopped: false } } },
            },
            callStatistics: {
              callStreamStatistics: {
                elements: { '-5': { timestampInFractionalMsecsSinceEpoch: 0.25, goodPackets: 0 } },
              },
            },
          },
        },
      },
    },
  ],
  [
    'a list of derived messages',
    Query.of({
      queryId: 7,
      content: PersonPhoneStatusList.of({
        now: 2 ** 41,
        phoneStatusUpdates: [
          PersonPhoneStatusUpdate.of({ id: 5, online: true, message: '', bookedTeamIds: [0, -1] }),
        ],
      }),
    }),
    {
      queryId: { number: 7 },
      queryContent: {
        query: { subscribe: false },
        last: true,
        content: {
          personPhoneStatusList: {
            now: 2 ** 41,
            phoneStatusUpdates: {
              elements: [
                {
                  element: {
                    id: 5,
                    timestamp: 0,
                    personPhoneStatusUpdate: {
                      online: true,
                      message: '',
                      bookedTeamIds: { elements: [{ element: 0 }, { element: -1 }] },
                    },
                  },
                },
              ],
            },
          },
        },
      },
    },
  ],
])('the envelope: %s', (_name, message, others) => {
  const bytes = converter.convertToApiMessage(message);
  expect(seenByOthers('ApiMessage', bytes)).toMatchObject({ queryMessage: others });
  expect(
    converter.convertFromApiMessage(writtenByOthers('ApiMessage', { queryMessage: others })),
  ).toStrictEqual(message);
});

it.each<[string, Message, object]>([
  [
    'dates, the epoch among them',
    AutomaticCallbackRequest.of({ mode: 'OnIdle', createTime: new Date(0), scheduleTime: new Date(-1) }),
    { id: 0, mode: 'OnIdle', createTime: {}, scheduleTime: { date: -1 }, attemptCount: 0 },
  ],
  [
    'values of any kind',
    AdvancedQueryField.of({ fieldPath: 'a.b', operator: 'Less', value: ['x', 5, 1.5, true] }),
    {
      fieldPath: 'a.b',
      operator: 7,
      value: { value: [{ string: 'x' }, { long: 5 }, { double: 1.5 }, { bool: true }] },
    },
  ],
  [
    'a call',
    ActiveCall.of({
      otherCallids: [],
      status: 'Connecting',
      myEndpointDeviceId: 17,
      participants: [
        CallParticipant.of({
          personIds: [2 ** 53 - 1],
          initialCallee: CallParticipant.of({ displayName: 'Anna Berg' }),
          conferenceEndPoint: ConferenceEndPoint.of({ callId: 3, role: 'Moderator' }),
        }),
      ],
    }),
    {
      otherCallids: {},
      status: 1,
      myEndpointDeviceId: 17,
      participants: {
        elements: [
          {
            element: {
              personIds: { elements: [{ element: 2 ** 53 - 1 }] },
              initialCallee: { displayName: 'Anna Berg' },
              conferenceEndPoint: { callId: 3, role: 1 },
            },
          },
        ],
      },
    },
  ],
])('%s', (_name, message, others) => {
  const type = message.constructor as MessageClass;
  const to = new Writer();
  writeMessage(to, message);
  expect(seenByOthers(type.className, to.finish())).toMatchObject(others);

  const bytes = writtenByOthers(type.className, others);
  expect(readMessage(type, new Reader(bytes), bytes.length)).toStrictEqual(message);
});
