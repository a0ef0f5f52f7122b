import { Component, computed, Injectable, inject, signal } from '@angular/core';
import {
  CallDisplayComponent,
  CallPlaces,
  ConferenceCallComponent,
  OpenPanels,
} from '#features/call-screens/shared/cards';
import { TranslateService } from '#foundation/contract/texts';
import { ExampleComponent } from './example';
import { conferenceCallArray, createDocuCallData, createTwoCalls, getConferenceCall } from './sample-calls';

/** A call as the page describes it, or one with several people. */
@Component({
  selector: 'call-example',
  imports: [CallDisplayComponent],
  template: '<call-display [call]="call()" [floating]="false" />',
})
export class CallExampleComponent extends ExampleComponent {
  private readonly texts = inject(TranslateService);
  protected readonly call = computed(() =>
    this.name() === 'conference-call'
      ? getConferenceCall(this.texts)
      : createDocuCallData(this.texts, this.parameters(), this.isOn('conference')),
  );
}

/** As if the reader had these two and no others. */
@Injectable()
class TwoCalls extends CallPlaces {
  override readonly calls = signal([...createTwoCalls(inject(TranslateService))]);
}

/** Two calls that could be connected with each other. */
@Component({
  selector: 'two-calls-example',
  imports: [CallDisplayComponent],
  providers: [{ provide: CallPlaces, useClass: TwoCalls }, OpenPanels],
  host: { class: 'stack' },
  template: `
    @for (call of calls(); track $index) { <call-display [call]="call" [floating]="false" /> }
  `,
})
export class TwoCallsExampleComponent extends ExampleComponent {
  protected readonly calls = inject(CallPlaces).calls;
}

@Component({
  selector: 'conference-example',
  imports: [ConferenceCallComponent],
  template: '<conference-call [calls]="calls()" />',
})
export class ConferenceExampleComponent extends ExampleComponent {
  private readonly texts = inject(TranslateService);
  protected readonly calls = computed(() => conferenceCallArray(this.texts, this.parameters()));
}
