import { DeviceDetailsClientService } from '#api/clients/entities';
import {
  type DeviceDetails,
  DeviceDetailsActionRequest,
  type DeviceRequestMode,
} from '#api/messages/device-administration';
import { AnsweringMachine, SipClient, SipPhone } from '#api/messages/devices';
import type { EntityAction } from '#ui/forms/contract/entity-screen';
import type { FormState } from '#ui/forms/contract/form-state';
import { failuresIn } from '../failures';
import { isEachOf } from '../is-each';

type Name = Exclude<keyof DeviceDetailsActionRequest, 'mode' | keyof SipClient>;
type Form = FormState<DeviceDetails>;

export const isEach = isEachOf<DeviceDetails>(({ device }) => device);
const allowed = (name: 'reregisterAllowed' | 'forceFailoverAllowed') => (form: Form) =>
  isEach(SipClient)(form) && form.objects().every((details) => details[name]);
const writable = (type: abstract new () => object) => (form: Form) =>
  !!form.content().editAllowed && isEach(type)(form);

function action(
  name: Name,
  mode: DeviceRequestMode,
  visible: (form: Form) => boolean,
  more: Partial<EntityAction<DeviceDetails>> = {},
): EntityAction<DeviceDetails> {
  return {
    labelKey: `device.action.${name}`,
    labelDescriptionKey: `device.action.${name}.description`,
    visible,
    ...more,
    async run(api, ids) {
      const request = DeviceDetailsActionRequest.of({ mode, [name]: ids.map(Number) });
      const answer = await new DeviceDetailsClientService(api).performActions(request);
      return failuresIn(answer[name]);
    },
  };
}

/** What the server can do with phones, accounts at other servers, and voice mail. */
export const deviceActions: readonly EntityAction<DeviceDetails>[] = [
  action('unregisterAllBindings', 'SipPhone', writable(SipPhone)),
  action('resendMwi', 'SipPhone', writable(SipPhone)),
  action('reregister', 'SipClient', allowed('reregisterAllowed')),
  action('forceFailover', 'SipClient', allowed('forceFailoverAllowed')),
  action('markAllRead', 'AnsweringMachine', writable(AnsweringMachine), {
    confirmKey: 'device.action.markAllRead.confirm',
  }),
  action('deleteAnnouncement', 'AnsweringMachine', writable(AnsweringMachine), {
    confirmKey: 'device.action.deleteAnnouncement.confirm',
  }),
  action('deleteMessages', 'AnsweringMachine', writable(AnsweringMachine), {
    confirmKey: 'device.action.deleteMessages.confirm',
  }),
];
