import { Component, computed, inject, input, signal } from '@angular/core';
import { AvatarInfoService } from '#features/people/contract/avatar-info';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { latestOf } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { TranslatePipe } from '#ui/widgets/translate';
import { teamSelectionPopupApp } from '../contract/apps';
import { type AgentStats, routeDndMsg, routeRedirected, statusOnRoute } from '../statistics/agent-stats';
import { acceptedCalls, durationText, type Figures, noFigures } from '../statistics/figures';
import type { AgentCall } from '../statistics/relevant-call';
import { statusSigns } from './agent-status-filter.component';
import { TimeComponent } from './seconds';

export interface AgentColumns {
  readonly showActiveCalls: boolean;
  readonly showAccepted: boolean;
  readonly showRinging: boolean;
  readonly showVoice: boolean;
}

/** One person of the team: what they are doing, since when, and how their calls have gone. */
@Component({
  selector: 'cc-agent-details',
  imports: [AvatarPictureComponent, PopupAnchorDirective, TimeComponent, TranslatePipe],
  host: { class: 'row', '(pointerenter)': 'attended.set(true)', '(focusin)': 'attended.set(true)' },
  template: `
    <ui-avatar [name]="state().agentDisplayName" [image]="avatar()?.avatarUrl" [presence]="sign()" />
    <button type="button" class="row-main" [clickPopup]="card">
      <span class="row-name" [title]="state().agentDisplayName">{{ state().agentDisplayName || '…' }}</span>
      <small>
        {{ party() || message() || ('app.callcenter.route-agents.' + status() + '.label' | translate) }}
        @if (redirected()) { · {{ 'app.callcenter.agent.redirected' | translate }} }
      </small>
      @if (teams()) { <small>{{ teams() }}</small> }
      @if (figures(); as texts) {
        <small class="num">
          @for (text of texts; track text.key) { {{ $first ? '' : ' · ' }}<span [title]="text.hint | translate: text.longest">{{ text.key | translate: text.value }}</span> }
        </small>
      }
    </button>
    <span class="row-end">
      @if (mayLead()) {
        <span class="row-actions">
          <button type="button" class="btn btn-icon btn-quiet btn-s" [clickPopup]="places" [attr.aria-label]="'app.team-selection-popup.headline' | translate">
            <i class="icon icon-chevron-down" aria-hidden="true"></i>
          </button>
        </span>
      }
      @if (status() === 'reworking' && state().busyReworkingUntilMs; as until) {
        <span>{{ 'app.callcenter.agent.left' | translate }} <cc-time [until]="until" /></span>
      } @else if (status() === 'active' && since()) {
        <cc-time [since]="since()" />
      }
    </span>
  `,
  styles: `
    small.num { white-space: normal; }
    small.num > span { white-space: nowrap; }
    /* Fingers can't point at somebody first. */
    @media (hover: none) {
      .row-actions { display: flex; }
    }
  `,
})
export class CcAgentDetailsComponent {
  readonly agentId = input.required<number>();
  /** The person on one line, where others may be switched off. */
  readonly onRoute = input.required<AgentStats>();
  readonly calls = input<Figures>(noFigures);
  /** What the person is busy with on the lines that are shown. */
  readonly call = input<AgentCall>();
  readonly columns = input<AgentColumns>();
  /** The names of those that the person works in. */
  readonly teams = input('');

  private readonly avatars = inject(AvatarInfoService, { optional: true });
  protected readonly avatar = latestOf(() =>
    this.avatars?.observeAvatarInfo(this.agentId(), undefined, { timeoutMsecs: 0 }),
  );
  private readonly telephony = inject(VoipSettingsInfoService);
  /** A wall full of people would ask the server for the settings of all of them. */
  protected readonly attended = signal(false);
  private readonly settings = latestOf(() =>
    this.attended() ? this.telephony.observeVoipSettingsInfo(this.agentId()) : undefined,
  );
  protected readonly mayLead = computed(() => {
    const { editProfilesAllowed, teamInfos = [] } = this.settings() ?? {};
    return editProfilesAllowed || teamInfos.some(({ bookingAllowed }) => bookingAllowed);
  });
  protected readonly places: PopupSettings = {
    info: () => ({ type: teamSelectionPopupApp, settings: { personId: this.agentId() } }),
  };
  protected readonly card = popupForDialCard(() => ({ personId: this.agentId() }));

  protected readonly state = computed(() => this.onRoute().state);
  protected readonly status = computed(() => statusOnRoute(this.onRoute()));
  protected readonly sign = computed(() => {
    const { callParticipantRingingSince: ringingSince, callParticipantTakingSince: talkingSince } =
      this.state();
    const rings = this.call() ? !this.call()?.isOpen : ringingSince && !talkingSince;
    return this.status() === 'active' && rings ? 'ringing' : statusSigns[this.status()];
  });
  protected readonly redirected = computed(
    () => this.status() === 'available' && routeRedirected(this.onRoute()),
  );
  protected readonly message = computed(
    () => routeDndMsg(this.onRoute()) ?? (this.status() === 'dnd' ? this.state().dndMsg : undefined),
  );
  protected readonly since = computed(
    () =>
      this.call()?.since ||
      this.state().callParticipantTakingSince ||
      this.state().callParticipantRingingSince,
  );
  protected readonly party = computed(() =>
    this.status() === 'active' && this.columns()?.showActiveCalls !== false ? this.call()?.name : undefined,
  );
  protected readonly figures = computed(() => {
    const [columns, calls] = [this.columns(), this.calls()];
    if (!columns || !calls.count) return undefined;
    const { showAccepted, showRinging, showVoice } = columns;
    const accepted = acceptedCalls(calls);
    const times = (mean: number, longest: number) => ({
      value: `${durationText(mean)} / ${durationText(longest)}`,
      hint: 'longest',
      longest: durationText(longest),
    });
    return [
      { shown: showAccepted, key: 'accepted', value: accepted, hint: 'accepted.hint', longest: undefined },
      {
        shown: showRinging,
        key: 'ringing',
        ...times(calls.avgRingDurationMsForType, calls.maxRingDurationMsForType),
      },
      {
        shown: showVoice && accepted > 0,
        key: 'voice',
        ...times(calls.avgVoiceDurationMs, calls.maxVoiceDurationMs),
      },
    ]
      .filter(({ shown }) => shown)
      .map(({ key, hint, ...text }) => ({
        ...text,
        key: `app.callcenter.agent.${key}`,
        hint: `app.callcenter.agent.${hint}`,
      }));
  });
}
