/**
 * What may be done with a call: nothing, to begin with. Apps on phones get this record whole and read its flags by
 * name, so a flag that nothing here asks for is still in use.
 */
export const noActions = {
  canAccept: false,
  canAcceptWithVideo: false,
  canMoveToDevice: false,
  canMoveToDeviceWithVideo: false,

  canHangup: false,
  hangupIsReject: false,
  canReject: false,
  canForward: false,
  canForwardToAnsweringMachine: false,

  localHold: false,
  remoteHold: false,
  canHold: false,
  canUnhold: false,

  muteLocal: false,
  canMuteLocal: false,
  canUnmuteLocal: false,
  muteRemote: false,
  canMuteRemote: false,
  canUnmuteRemote: false,

  recording: false,
  recordingShown: false,
  pcapRecording: false,
  canRecordStart: false,
  canRecordStop: false,
  transcribing: false,
  transcribingShown: false,
  canTranscribeStart: false,
  canTranscribeStop: false,

  sendingVideo: false,
  receivingVideo: false,
  canEnableCamera: false,
  canDisableCamera: false,
  sharingScreen: false,
  receivingScreen: false,
  canEnableScreenSharing: false,
  canDisableScreenSharing: false,

  currentWebRtcCall: false,
  dataChannelOpen: false,
  canRequestAttention: false,
  requestingAttention: false,
  canSendVolumeOverride: false,
  canSendRtt: false,

  canSendDtmf: false,
  canEditCallJournal: false,
};

/** What may be done with a call now; a button whose flag is off is absent. */
export type CallActionInfo = Readonly<typeof noActions>;

// Nothing but notes can be added to a call that is over.
export const CLOSED_EDITALLOWED: CallActionInfo = { ...noActions, canEditCallJournal: true };
export const CLOSED_NOEDITALLOWED = noActions;
