import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, inject, input } from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import type { Call } from '#features/calls/contract/call-model';
import { TranslateService } from '#foundation/contract/texts';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { rem } from '#ui/widgets/media';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { CallControlsComponent, type MoreItem } from '../buttons/call-controls.component';
import { ActiveCallControlsService } from '../contract/active-call-controls';
import { CallTransfers } from '../places/transfers';
import { elementSize } from './element-size';
import { emotions } from './emotions';

/** In rem; where there is more room, they take it. */
const narrowestButton = 4.375;
/** In pixels. */
const phoneWidth = 390;
/** More of them are a search. */
const mostButtons = 9;

/** The buttons at the foot of the call view; hang up is the last one, wherever the others go. */
@Component({
  selector: 'active-call-bar',
  imports: [CallControlsComponent, CdkMenu, CdkMenuItem, CdkMenuTrigger, TranslatePipe],
  host: { class: 'callbar' },
  template: `
    @if (canAccept()) {
      <button class="call-tool tone-success" type="button" data-first-stop="ringing" (click)="actions.acceptCall(call())">
        <i class="icon icon-phone" aria-hidden="true"></i><span>{{ 'callCard.answer' | translate }}</span>
      </button>
    }
    @if (answersWithVideo()) {
      <button class="call-tool tone-success" type="button" (click)="actions.acceptCall(call(), 'Video')">
        <i class="icon icon-video" aria-hidden="true"></i><span>{{ 'callCard.answerVideo' | translate }}</span>
      </button>
    }
    <call-controls [call]="call()" place="Screen" [room]="room()" [items]="items()" />
    @if (endings().length > 1) {
      <button class="call-tool tone-danger" type="button" [cdkMenuTriggerFor]="ends">
        <i class="icon icon-phone-off" aria-hidden="true"></i><span>{{ 'callCard.hangup' | translate }}</span>
      </button>
    } @else if (endings()[0]; as ending) {
      <button class="call-tool tone-danger" type="button" (click)="actions.end(call(), ending)">
        <i class="icon icon-phone-off" aria-hidden="true"></i>
        <span>{{ (ending === 'Reject' ? 'callCard.decline' : 'callCard.hangup') | translate }}</span>
      </button>
    }
    @if (isOnItsWay()) {
      <button class="call-tool" type="button" (click)="actions.takeBack(call())">
        <i class="icon icon-resume" aria-hidden="true"></i><span>{{ 'callCard.takeBack' | translate }}</span>
      </button>
    }
    <ng-template #ends>
      <div class="popup menu ink" cdkMenu>
        @for (ending of endings(); track ending) {
          <button class="menu-item tone-danger" type="button" cdkMenuItem (cdkMenuItemTriggered)="actions.end(call(), ending)">
            <i class="icon icon-phone-off" aria-hidden="true"></i>{{ 'activecall.end.' + ending | translate }}
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: `
    :host { min-width: 0; padding-inline: 0; margin-inline: var(--space-3); }
    call-controls { display: contents; }
    .tone-success { background: var(--success-solid); color: var(--on-solid); }
    .tone-success .icon { color: inherit; }
  `,
})
export class ActiveCallBarComponent {
  readonly call = input.required<Call>();

  protected readonly actions = inject(CallControlMenu);
  private readonly transfers = inject(CallTransfers);
  private readonly texts = inject(TranslateService);
  private readonly settings = inject(CallControlSettingsService);
  private readonly chosen = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly available = dataEventToSignal(this.settings.availableCallDeviceSettings);

  protected readonly canAccept = computed(
    () => this.call().callActionInfo.canAccept && !this.actions.isAnswering(this.call()),
  );
  protected readonly answersWithVideo = computed(
    () => this.canAccept() && this.actions.canAcceptWithVideo(this.call()),
  );
  /** And no button of the call itself takes it back. */
  protected readonly isOnItsWay = computed(
    () => !this.call().callActionInfo.canUnhold && this.transfers.canTakeBack(this.call()),
  );
  protected readonly endings = computed(() => this.actions.endingsOf(this.call()));

  private readonly size = elementSize();
  private readonly asOnPhones = dataEventToSignal(inject(ActiveCallControlsService).useMobileControlsAlways);
  /** Besides those for answering and ending. */
  protected readonly room = computed(() => {
    const ends = this.endings().length || this.isOnItsWay() ? 1 : 0;
    const answers = Number(this.canAccept()) + Number(this.answersWithVideo());
    const narrowest = narrowestButton * rem();
    // Before it is measured, most windows have room for all.
    const all = this.size().width || narrowest * (mostButtons + 1);
    const width = this.asOnPhones() ? Math.min(phoneWidth, all) : all;
    return Math.min(mostButtons, Math.floor(width / narrowest) - ends - answers);
  });

  protected readonly items = computed<readonly MoreItem[]>(() => [...this.emotions(), ...this.cameras()]);

  /** They travel the same way as a raised hand. */
  private emotions(): readonly MoreItem[] {
    const call = this.call();
    if (!call.callActionInfo.canRequestAttention) return [];
    return emotions.map(({ emotion, icon, labelKey }, index) => ({
      label: this.texts.getTranslation(labelKey),
      emoji: icon,
      apart: !index,
      run: () => this.actions.control.sendEmotion(call, emotion),
    }));
  }

  private cameras(): readonly MoreItem[] {
    const { canEnableCamera, canDisableCamera } = this.call().callActionInfo;
    const cameras = this.available()?.userMediaDevices?.videoInputs ?? [];
    if (cameras.length < 2 || !(canEnableCamera || canDisableCamera)) return [];
    return cameras.map(({ deviceId, label }, index) => ({
      label: label || this.texts.getTranslation('callCard.tool.Camera'),
      icon: 'video',
      apart: !index,
      current: deviceId === this.chosen()?.videoInputDevice?.deviceId,
      run: () => this.settings.updateSettings({ videoInputDeviceId: deviceId }),
    }));
  }
}
