import { Component, computed, effect, inject } from '@angular/core';
import { callHasCallId, callParticipants } from '#features/calls/contract/call-model';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { isSameConference } from '../conference/other-members';
import type { CallDropPopupSettings } from '../contract/apps';
import { partyName } from '../shared/call-state';

/** Asks what is to become of two calls of which one was dropped on the other. */
@Component({
  selector: 'call-drop-popup',
  imports: [TranslatePipe],
  host: { class: 'ink stack' },
  template: `
    @if (pair(); as pair) {
      <p><b>{{ people().join(' + ') }}</b></p>
      @if (canConnect()) {
        <button class="btn" type="button" (click)="connect()">
          <i class="icon icon-merge" aria-hidden="true"></i>{{ 'callList.connect' | translate }}
        </button>
      }
      <button class="btn" type="button" (click)="confer()">
        <i class="icon icon-conference" aria-hidden="true"></i>
        {{ (pair[1].conferenceId ? 'conference.add' : 'conference.create') | translate }}
      </button>
    }
  `,
  styles: ':host { padding: var(--space-3); color: var(--text); }',
})
export class CallDropPopupComponent {
  private readonly app: AppRef<CallDropPopupSettings> = inject(AppRef);
  private readonly actions = inject(CallControlMenu);
  private readonly calls = dataEventToSignal(this.actions.control.anyCalls);

  protected readonly pair = computed(() => {
    const { sourceCallId, targetCallId } = this.app.appSettings();
    const find = (id: string) => this.calls()?.calls.find((call) => callHasCallId(call, id));
    const [source, target] = [find(sourceCallId), find(targetCallId)];
    return source?.status === 'Open' && target?.status === 'Open' ? ([source, target] as const) : undefined;
  });
  /** Everybody who would talk with the user. */
  protected readonly people = computed(() => {
    const pair = this.pair();
    if (!pair) return [];
    const [source, target] = pair;
    const joined = this.calls()?.calls.filter((call) => call === target || isSameConference(call, target));
    return callParticipants([source, ...(joined ?? [])])
      .filter(({ me, pvxParticipant }) => !me && !pvxParticipant?.conferenceDevice)
      .map(partyName)
      .filter(Boolean);
  });
  protected readonly canConnect = computed(() => {
    const pair = this.pair();
    return !!pair && !pair[1].conferenceId && this.actions.control.canConnect(pair[0], [pair[1]]);
  });

  constructor() {
    this.app.setLayoutingPreferences({
      sizes: [{ width: 260 }],
      // Other cards lie above and below.
      preferPopupPlacement: ['LeftBelow', 'RightBelow', 'BottomLeftAligned'],
      forceDarkMode: true,
    });
    effect(() => {
      if (this.calls() && !this.pair()) this.app.close();
    });
  }

  protected connect(): void {
    const [source, target] = this.pair()!;
    void this.actions.run(() => this.actions.connect(source, target), 'callList.connect.failed');
    this.app.close();
  }

  protected confer(): void {
    const [source, target] = this.pair()!;
    const { control } = this.actions;
    void this.actions.run(
      () =>
        target.conferenceId
          ? control.addToConference([source, target])
          : control.joinAdhocConference([source, target]),
      'conference.add.failed',
    );
    this.app.close();
  }
}
