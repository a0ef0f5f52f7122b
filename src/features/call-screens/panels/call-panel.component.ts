import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  effect,
  inject,
  input,
  untracked,
} from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TranslateService } from '#foundation/contract/texts';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ConferenceMembersComponent } from '../conference/conference-members.component';
import { CallJournalComponent } from '../journal/call-journal.component';
import { JournalDrafts } from '../journal/journal-drafts';
import type { CallPlace } from '../places/call-places';
import { CallForwardPopupComponent } from './call-forward-popup.component';
import { CallKeypadComponent } from './call-keypad.component';
import { CallSoundComponent } from './call-sound.component';
import { ChoosePartnerComponent } from './choose-partner.component';
import { focusField } from './focus-field';
import { GuestAudioSettingsComponent } from './guest-audio-settings.component';
import { OpenPanels } from './open-panels';
import { RttInputComponent } from './rtt-input.component';

/** What is open with a call in a place, in which the user goes on after a button. */
@Component({
  selector: 'call-panel',
  imports: [
    GuestAudioSettingsComponent,
    CallForwardPopupComponent,
    CallJournalComponent,
    CallKeypadComponent,
    CallSoundComponent,
    ChoosePartnerComponent,
    ConferenceMembersComponent,
    RttInputComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  host: {
    '[hidden]': '!panel()',
    role: 'group',
    tabindex: '-1',
    '[attr.aria-label]': 'name()',
  },
  template: `
    @if (hasHead()) {
      <div class="line">
        <h4 class="title grow">{{ name() }}</h4>
        <button class="btn btn-icon btn-quiet" type="button" [text-tooltip]="'generic.close' | translate" (click)="close()">
          <i class="icon icon-close" aria-hidden="true"></i>
        </button>
      </div>
    }
    @switch (panel()) {
      @case ('Keypad') { <call-keypad [call]="call()" /> }
      @case ('Devices') { <guest-audio-settings /> }
      @case ('Sound') { <call-sound [call]="call()" /> }
      @case ('Forward') { <call-forward-popup [call]="call()" (done)="close()" /> }
      @case ('RttChat') { <rtt-input [call]="call()" (done)="close()" /> }
      @case ('Journal') { <call-journal [activeCall]="drafts.callOf(call()) ?? call()" (done)="close()" /> }
      @case ('Connect') { <choose-partner way="Connect" [call]="call()" (done)="close()" /> }
      @case ('Conference') { <choose-partner way="Conference" [call]="call()" (done)="close()" /> }
      @case ('Participants') { <conference-members [calls]="[call()]" (invited)="close()" /> }
    }
  `,
})
export class CallPanelComponent {
  readonly call = input.required<Call>();
  readonly place = input<CallPlace>('Card');
  /** There is no room for it now. */
  readonly folded = input(false);

  private readonly panels = inject(OpenPanels);
  private readonly texts = inject(TranslateService);
  protected readonly drafts = inject(JournalDrafts);
  protected readonly panel = computed(() =>
    this.folded() ? undefined : this.panels.panelOf(this.call(), this.place()),
  );
  protected readonly name = computed(() => {
    const panel = this.panel();
    return panel && this.texts.getTranslation(`callCard.tool.${panel}`);
  });
  /** A note is saved or given up; everything else has a way out here. */
  protected readonly hasHead = computed(() => !!this.panel() && this.panel() !== 'Journal');

  constructor() {
    focusField(this.panel);
    effect(() => {
      const call = this.call();
      untracked(() => this.panels.closeUseless(call));
    });
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // In a low window, the card has to scroll to it.
    afterRenderEffect(() => {
      if (this.panel()) element.scrollIntoView({ block: 'nearest' });
    });
  }

  protected close(): void {
    this.panels.close(this.call());
  }
}
