import { Component, computed, inject } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import { ButtonConfigurationClientService } from '#api/clients/entities';
import { ApiClientService, askAgain } from '#api/contract/api-client';
import { type ButtonConfiguration, ButtonConfigurationActionRequest } from '#api/messages/autoconfig-devices';
import { getLogger } from '#foundation/contract/logging';
import { ListController } from '#ui/forms/data/list-controller';

const log = getLogger('PhoneKeys');

/** What the server finds wrong with the keys of a phone, above the list of them. */
@Component({
  selector: 'key-problems',
  template: `
    @for (problem of problems(); track $index) {
      <p [class]="'banner ' + problem.tone">
        <i class="icon icon-warning" aria-hidden="true"></i>
        <span>{{ problem.text }} <small class="muted">{{ problem.description }}</small></span>
      </p>
    }
  `,
})
export class KeyProblemsComponent {
  private readonly service = new ButtonConfigurationClientService(inject(ApiClientService));
  private readonly keys = inject<ListController<ButtonConfiguration>>(ListController).rows;
  /** Asked for anew with every change of the keys. */
  private readonly meta = toSignal(
    toObservable(this.keys).pipe(
      switchMap(([key]) =>
        this.service.getMeta(
          ButtonConfigurationActionRequest.of({
            autoconfigDeviceId: key?.autoconfigDeviceId,
            action: 'Meta',
          }),
        ),
      ),
      askAgain((error) => log.reason('The keys could not be checked', error)()),
    ),
  );
  protected readonly problems = computed(() => {
    const { errorDescriptions, errors = [], warningDescriptions, warnings = [] } = this.meta() ?? {};
    return [
      ...errors.map((text, i) => ({ text, description: errorDescriptions?.[i], tone: 'tone-danger' })),
      ...warnings.map((text, i) => ({ text, description: warningDescriptions?.[i], tone: 'tone-warning' })),
    ];
  });
}
