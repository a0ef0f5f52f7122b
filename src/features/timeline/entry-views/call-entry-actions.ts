import { Injectable, inject } from '@angular/core';
import { CallClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import {
  CallHistoryActionCallbackRequest,
  CallHistoryActionFax,
  CallHistoryActionRecordedCall,
  type CallHistoryActionRequest,
  CallHistoryActionVoiceBox,
  CallHistoryActionVoipCall,
  type HistoryCall,
} from '#api/messages/call-history';
import { getCallJournalDetails } from '#features/call-screens/shared/journal';
import type { EntryOption } from '#features/chat/shared/entry-action-overlay';
import { injectOutsideCompany } from '#features/people/shared/outside-company';
import { RejectionReason } from '#foundation/contract/errors';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { NotificationService } from '#ui/frame/contract/notifications';
import { DialogService } from '#ui/widgets/dialog';

/** What can be done with a past call, beside calling back. */
export type CallAction =
  | 'journal'
  | 'mail'
  | 'share'
  | 'reference'
  | 'flag'
  | 'callbackDone'
  | 'callbackMine'
  | 'callbackOther'
  | 'callbackNobody'
  | 'participants'
  | 'report'
  | 'select'
  | 'deleteMessage'
  | 'deleteFax'
  | 'deleteRecordings'
  | 'delete';

const looks: Readonly<Record<CallAction, readonly [labelKey: string, icon: string]>> = {
  journal: ['timeline.controls.call.edit', 'note'],
  mail: ['timeline.controls.call.email', 'mail'],
  share: ['timeline.controls.call.share', 'chat'],
  reference: ['timeline.call.action.reference', 'link'],
  flag: ['timeline.controls.flag', 'star'],
  callbackDone: ['timeline.controls.callback.mark-done', 'check'],
  callbackMine: ['timeline.call.action.callbackMine', 'person'],
  callbackOther: ['timeline.call.action.callbackOther', 'persons'],
  callbackNobody: ['timeline.call.action.callbackNobody', 'close'],
  participants: ['timeline.controls.call.unshorten', 'persons'],
  report: ['timeline.controls.call.report', 'warning'],
  select: ['timeline.call.action.select', 'check-all'],
  deleteMessage: ['timeline.call.action.deleteMessage', 'voicemail'],
  deleteFax: ['timeline.call.action.deleteFax', 'fax'],
  deleteRecordings: ['timeline.call.action.deleteRecordings', 'record'],
  delete: ['timeline.call.action.delete', 'delete'],
};

const lost = 'timeline.call.delete.message';
/** What others notice, or nobody can undo, is asked for once more. */
const questions: Readonly<Partial<Record<CallAction, string>>> = {
  callbackDone: 'timeline.callSymbol.callback.mark',
  callbackNobody: 'timeline.call.callback-request.remove',
  deleteMessage: lost,
  deleteFax: lost,
  deleteRecordings: lost,
  delete: lost,
};

const deletes = (action: CallAction) => action.startsWith('delete');

/** Only what the server allows for this call; it can be referred to where the user writes messages. */
export function actionsFor(
  call: HistoryCall,
  personId: number | undefined,
  canWrite = false,
): readonly CallAction[] {
  const { callbackRequest: request, callbackRequestChangeAssignedToAllowed: mayAssign } = call;
  const isOpen = !!request && !request.done;
  const offered: Readonly<Record<CallAction, boolean>> = {
    journal: call.callJournalEditAllowed,
    mail: true,
    share: true,
    reference: canWrite,
    flag: true,
    callbackDone: isOpen && !!call.callbackRequestCloseAllowed,
    callbackMine: isOpen && !!mayAssign && request.assignedToPersonId !== personId,
    callbackOther: isOpen && !!mayAssign,
    callbackNobody: isOpen && !!mayAssign && request.assignedToPersonId > 0,
    participants: true,
    report: true,
    select: call.callDeleteAllowed,
    deleteMessage: !!call.voiceBoxMessage && call.voiceboxDeleteAllowed,
    deleteFax: !!call.faxMessage && call.faxMessageDeleteAllowed,
    deleteRecordings: !!call.callRecording?.length && call.callRecordingDeleteAllowed,
    delete: call.callDeleteAllowed,
  };
  return (Object.keys(offered) as CallAction[]).filter((action) => offered[action]);
}

/** Asks the server to change past calls, and the user before something is lost. */
@Injectable({ providedIn: 'root' })
export class CallHistoryActions {
  private readonly client = new CallClientService(inject(ApiClientService));
  private readonly user = inject(LoginService).user;
  private readonly notifications = inject(NotificationService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly displays = inject(EntityDisplayService);
  private readonly companyOf = injectOutsideCompany();

  optionsFor(call: HistoryCall, canWrite: boolean): readonly EntryOption<CallAction>[] {
    const actions = actionsFor(call, this.user.value?.userPersonId, canWrite);
    const firstLoss = actions.find((action) => action === 'select' || deletes(action));
    return actions.map((value) => ({
      value,
      labelKey: looks[value][0],
      iconCssClass: `icon-${looks[value][1]}`,
      danger: deletes(value),
      apart: value === firstLoss,
    }));
  }

  /** The latest call comes first. */
  async run(action: CallAction, ...calls: readonly HistoryCall[]): Promise<void> {
    const requests = calls.flatMap((call) => this.requestsFor(action, call));
    if (!requests.length) return;
    if (questions[action] && !(await this.confirm(action, questions[action], calls))) return;
    await this.send(...requests);
  }

  /** As in "Call from Ruth to Anna, 3 May, 10:15". */
  nameOf(call: HistoryCall): string {
    const { texts, displays, companyOf } = this;
    return getCallJournalDetails(call, { texts, displays, companyOf }).subject;
  }

  async deleteCalls(calls: readonly HistoryCall[]): Promise<void> {
    await this.send(...calls.map(deletionOf));
  }

  /** The list changes by itself, as the server tells all who see it. */
  async send(...requests: readonly CallHistoryActionRequest[]): Promise<void> {
    try {
      const answers = await Promise.all(requests.map((request) => this.client.actOnHistory(request)));
      // A colleague may have deleted the same just before.
      const isGone = (at: number) =>
        answers[at]?.errorType === 'NotFound' && actionOf(requests[at]) === 'Delete';
      const refusal = answers.find(({ success }, at) => !success && !isGone(at));
      if (refusal) throw refusal.errorMessage || RejectionReason.internal(`${refusal.errorType}`);
    } catch (error) {
      this.notifications.publishError(error, { key: failureOf(requests[0]) });
    }
  }

  private confirm(action: CallAction, question: string, calls: readonly HistoryCall[]): Promise<boolean> {
    const say = (key: string) => this.texts.getTranslation(key);
    const title = say(looks[action][0]);
    const latest = this.nameOf(calls[0]!);
    return this.dialogs.ask({
      title,
      about:
        calls.length > 1
          ? this.texts.getTranslation('timeline.call.delete.several', [calls.length, latest])
          : latest,
      text: say(question),
      confirm: deletes(action) ? say('generic.delete') : title,
      cancel: say('generic.cancel'),
      tone: deletes(action) ? 'danger' : undefined,
    });
  }

  private requestsFor(action: CallAction, call: HistoryCall): readonly CallHistoryActionRequest[] {
    const { callbackRequest, voiceBoxMessage, faxMessage, callRecording = [] } = call;
    const callback = { callbackRequestId: callbackRequest?.id };
    switch (action) {
      case 'callbackDone':
        return [CallHistoryActionCallbackRequest.of({ ...callback, action: 'Close' })];
      case 'callbackMine': {
        const assignToPersonId = this.user.value?.userPersonId;
        return [CallHistoryActionCallbackRequest.of({ ...callback, action: 'Assign', assignToPersonId })];
      }
      case 'callbackNobody':
        return [CallHistoryActionCallbackRequest.of({ ...callback, action: 'Assign' })];
      case 'deleteMessage':
        return [CallHistoryActionVoiceBox.of({ voiceBoxMessageId: voiceBoxMessage?.id, action: 'Delete' })];
      case 'deleteFax':
        return [CallHistoryActionFax.of({ faxMessageId: faxMessage?.id, action: 'Delete' })];
      case 'deleteRecordings':
        return callRecording.map(({ id: recordedCallId }) =>
          CallHistoryActionRecordedCall.of({ recordedCallId, action: 'Delete' }),
        );
      case 'delete':
        return [deletionOf(call)];
      default:
        return [];
    }
  }
}

/** All kinds of requests have one. */
const actionOf = (request?: CallHistoryActionRequest & { readonly action?: string }) => request?.action;

/** What people read of a refusal, above the server's own words. */
function failureOf(request?: CallHistoryActionRequest): string {
  if (request instanceof CallHistoryActionCallbackRequest) return 'timeline.call.failed.callback';
  return `timeline.call.failed.${actionOf(request) === 'MarkRead' ? 'markRead' : 'delete'}`;
}

const deletionOf = ({ id: voipCallId }: HistoryCall) =>
  CallHistoryActionVoipCall.of({ voipCallId, action: 'Delete' });
