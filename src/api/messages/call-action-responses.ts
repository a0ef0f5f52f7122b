/** The server's answers to the requests in call-actions.ts. `initiated` tells whether it started the action. */
import { bool, contents, Message, text } from '../codec/fields';

/** Answers any action that is refused or fails. */
export class CallActionErrorResponse extends Message {
  static override className = 'CallActionErrorResponse';

  errorMessage = text('errorMessage', 2);
}

export class CallActionInitiateCallResponse extends Message {
  static override className = 'CallActionInitiateCallResponse';

  initiated = bool('initiated', 2);
}

export class CallActionHangupResponse extends Message {
  static override className = 'CallActionHangupResponse';

  initiated = bool('initiated', 2);
}

export class CallActionPickupCallResponse extends Message {
  static override className = 'CallActionPickupCallResponse';

  initiated = bool('initiated', 2);
}

export class CallActionForwardCallResponse extends Message {
  static override className = 'CallActionForwardCallResponse';
  static override wireOrder = [3, 2, 4];

  initiated = bool('initiated', 2);
  targetNumber = text('targetNumber', 3);
  targetDisplay = text('targetDisplay', 4);
}

export class CallActionConnectCallsResponse extends Message {
  static override className = 'CallActionConnectCallsResponse';

  initiated = bool('initiated', 2);
}

export class CallActionConferenceCallResponse extends Message {
  static override className = 'CallActionConferenceCallResponse';

  initiated = bool('initiated', 2);
}

export class CallActionMuteResponse extends Message {
  static override className = 'CallActionMuteResponse';

  initiated = bool('initiated', 2);
}

export class CallActionRecordResponse extends Message {
  static override className = 'CallActionRecordResponse';

  initiated = bool('initiated', 2);
}

export class CallActionLiveTranscribeResponse extends Message {
  static override className = 'CallActionLiveTranscribeResponse';

  initiated = bool('initiated', 2);
}

export class CallActionOpenCallerResponse extends Message {
  static override className = 'CallActionOpenCallerResponse';

  initiated = bool('initiated', 2);
}

export class CallActionRenegotiateResponse extends Message {
  static override className = 'CallActionRenegotiateResponse';

  initiated = bool('initiated', 2);
}

contents({
  116: CallActionErrorResponse,
  117: CallActionInitiateCallResponse,
  118: CallActionHangupResponse,
  119: CallActionPickupCallResponse,
  120: CallActionForwardCallResponse,
  121: CallActionConnectCallsResponse,
  122: CallActionConferenceCallResponse,
  123: CallActionMuteResponse,
  124: CallActionRecordResponse,
  125: CallActionLiveTranscribeResponse,
  126: CallActionOpenCallerResponse,
  127: CallActionRenegotiateResponse,
});
