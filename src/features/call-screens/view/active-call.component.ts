import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { OpenActiveCallsService } from '#features/calls/contract/open-active-calls';
import {
  type ActiveCallParticipant,
  ActiveCallService,
  applySplitScreenParticipants,
  computedOutboundAudioLevel,
} from '#features/webrtc/contract/active-call';
import { WebRtcCallControllerService } from '#features/webrtc/contract/webrtc';
import { environment } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { rem } from '#ui/widgets/media';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ActiveCallInfoDisplayComponent } from '../active-call-info-display.component';
import { CallControlMenu } from '../buttons/call-control-menu';
import { CallWhenOnlineRegisterHelper } from '../callbacks/call-when-online-register-helper';
import { ConferenceChat } from '../conference/conference-chat';
import { withConferenceMembers } from '../conference/joined-members';
import { ActiveCallControlsService } from '../contract/active-call-controls';
import { CallDebugControlsComponent } from '../debug/call-debug-controls.component';
import { CallContextComponent } from '../facts/call-context.component';
import { injectCallSigns } from '../facts/call-signs';
import { CallNewsComponent } from '../facts/call-signs.component';
import { injectCallTitle } from '../facts/call-title';
import { followCall } from '../facts/follow';
import { CallPanelComponent } from '../panels/call-panel.component';
import { OpenPanels } from '../panels/open-panels';
import { ActiveCallBarComponent } from './call-bar.component';
import { CallStageComponent } from './call-stage.component';
import { LayoutMenuComponent } from './layout-menu.component';
import { RemoteControlComponent } from './remote-control.component';

const log = getLogger('ActiveCall');

/** The height of a phone that is held across, in rem. */
const phoneAcross = 30;

/** One call with all that belongs to it: people and pictures, how it stands, and its buttons. */
@Component({
  selector: 'active-call',
  imports: [
    ActiveCallBarComponent,
    ActiveCallInfoDisplayComponent,
    CallContextComponent,
    CallDebugControlsComponent,
    CallNewsComponent,
    CallPanelComponent,
    CallStageComponent,
    LayoutMenuComponent,
    RemoteControlComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  host: {
    role: 'group',
    '[attr.data-call]': 'call().callId',
    '[attr.aria-label]': 'title()',
    '(keydown.escape)': 'panels.closeByEscape(call(), $event)',
  },
  templateUrl: './active-call.component.html',
  styleUrl: './active-call.component.css',
})
export class ActiveCallComponent {
  readonly call = input.required<Call>();

  private readonly service = inject(ActiveCallService);
  private readonly callId = computed(() => this.call().callId);
  private readonly withMedia = followCall(
    this.callId,
    (id) => this.service.observeActiveCallParticipants(id),
    { others: [] },
  );
  private readonly calls = dataEventToSignal(inject(CallControlMenu).control.ownGroupCalls);
  private readonly splitsScreens = dataEventToSignal(
    inject(ActiveCallControlsService).splitParticipantsScreenshares,
  );
  /** Made up by developers, to see how more people look. */
  protected readonly testParticipants = signal<readonly ActiveCallParticipant[]>([]);
  protected readonly participants = computed(() => {
    const known = withConferenceMembers(this.withMedia(), this.call(), this.calls()?.calls);
    const participants = this.splitsScreens() ? applySplitScreenParticipants(known) : known;
    const tests = this.testParticipants();
    return tests.length ? { ...participants, others: [...participants.others, ...tests] } : participants;
  });
  protected readonly development = !environment.production;
  protected readonly debug = signal(false);
  protected readonly signs = injectCallSigns(this.call);
  /** Other windows show the call, but not its pictures. */
  protected readonly hasMedia = !!inject(WebRtcCallControllerService, { optional: true });
  /** As loud as the others hear the user, from 0 to 1. */
  protected readonly voice = computed(() => {
    const status = this.call().onThisDevice && this.signs.statuses().get('0');
    return status ? computedOutboundAudioLevel(status) : 0;
  });
  protected readonly showsPicturesElsewhere = computed(() => {
    const { receivingVideo, receivingScreen, sendingVideo, sharingScreen } = this.call();
    return !this.hasMedia && (receivingVideo || receivingScreen || sendingVideo || sharingScreen);
  });
  protected readonly screens = inject(OpenActiveCallsService);
  protected readonly actions = inject(CallControlMenu);
  protected readonly whenFree = inject(CallWhenOnlineRegisterHelper);
  protected readonly title = injectCallTitle(this.call);

  protected readonly app = inject(AppRef);
  protected readonly panels = inject(OpenPanels);
  protected readonly panel = computed(() => this.panels.panelOf(this.call()));

  constructor() {
    effect(() => {
      // The next call has its buttons, though a tap has hidden those of the one before.
      if (this.callId()) this.app.floatingElementsVisible.set(true);
    });
    const chat = inject(ConferenceChat);
    const mayChat = inject(RightsService).hasRight('XmppSend');
    const isConference = computed(() => this.call().status === 'Open' && !!this.call().conferenceId);
    effect(() => {
      // Where there is no room beside the call, the chat would hide it, at the latest when a phone is turned back.
      const { small, windowHeight } = this.app.viewPortInfo();
      if (!isConference() || !mayChat || small || windowHeight <= phoneAcross * rem()) return;
      log.reason('Opening the chat of a conference', chat.openOnce(untracked(this.call)))();
    });
  }

  protected callWhenFree(): void {
    void this.actions.once('CallWhenFree', () => this.whenFree.ask(this.call()));
  }
}
