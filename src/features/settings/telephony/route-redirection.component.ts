import { Component, computed, inject, input, linkedSignal, output, signal, viewChild } from '@angular/core';
import { LoginService } from '#api/contract/login';
import type { Route } from '#api/messages/routes';
import { TranslateService } from '#foundation/contract/texts';
import { NumberFormatHelper } from '#foundation/format/numbers';
import { errorLines } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { recordDraftOf } from '#ui/frame/shared/draft';
import { injectRequest } from '#ui/frame/shared/request';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { guardInput } from '../shared/guard-input';
import { RedirectionTableComponent } from '../shared/redirection-table.component';
import {
  determineRedirectTypeByTarget,
  isSameRedirection,
  noRedirects,
  type RedirectTarget,
  type RedirectType,
  type RouteRule,
  redirectChanges,
  routeRules,
  usualRoute,
} from '../shared/redirects';
import { telephonyPerson } from './person-telephony';

/** Where the calls of one line go when nobody takes them here. */
@Component({
  selector: 'route-redirection',
  imports: [RedirectionTableComponent, TranslatePipe],
  templateUrl: './route-redirection.component.html',
  styles: `
    :host, form { display: grid; gap: var(--space-2); }
    dl { display: grid; grid-template-columns: max-content 1fr; gap: var(--space-1) var(--space-4); margin: 0; }
    dd { margin: 0; }
    summary { cursor: pointer; color: var(--accent); padding-block: var(--space-2); }
    fieldset { display: flex; flex-wrap: wrap; gap: 0 var(--space-4); border: 0; padding: 0 0 var(--space-2); }
    legend { padding: 0; color: var(--text-muted); }
    .actions { flex-wrap: wrap; justify-content: flex-end; }
    .problem { color: var(--danger); }
  `,
})
export class RouteRedirectionComponent {
  readonly route = input.required<Route>();
  /** 0 for the user. */
  readonly personId = input(0);

  private readonly pending = inject(PendingInput);
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly texts = inject(TranslateService);

  /** What is to be saved is not complete, or was refused. */
  readonly refused = output();

  protected readonly targets = computed(() => [...determineRedirectTypeByTarget(this.route())]);
  private readonly routeId = computed(() => this.route().id);
  protected readonly edits = linkedSignal({ source: this.routeId, computation: () => false });
  /** Whoever has redirected nothing yet comes to do so, and goes on when others have meanwhile. */
  protected readonly modify = computed(() => this.edits() || this.modified() || !this.targets().length);
  private readonly table = viewChild(RedirectionTableComponent);
  protected readonly draft = recordDraftOf(this.route, this.routeId);
  protected readonly edited = this.draft.current;
  protected readonly clearRedirect = signal(false);
  protected readonly request = injectRequest();
  /** Why the server has refused the last change. */
  protected readonly problems = signal<ReturnType<typeof errorLines>>([]);

  protected readonly anyRedirect = computed(() => determineRedirectTypeByTarget(this.edited()).size > 0);
  /** A number that was typed and not wanted after all is nothing to save. */
  protected readonly modified = computed(
    () => this.clearRedirect() || (this.draft.modified() && !isSameRedirection(this.edited(), this.route())),
  );

  private readonly login = inject(LoginService);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  /** For the lines of others, they need a right. */
  protected readonly rules = computed(() => {
    const isOwn = telephonyPerson(this.personId(), this.login) === 0;
    return isOwn || this.rights()?.has('AdminVoipRouteSettings') ? routeRules : [];
  });
  protected readonly unusualRules = computed(() =>
    this.rules()
      .filter(({ rules }) => rules.some((rule) => this.route()[rule] !== usualRoute[rule]))
      .map(({ label, rules }) => ({ label, text: this.textOfRules(rules) })),
  );

  protected textOfTypes(types: readonly RedirectType[]): string {
    const seconds = this.route().nextRouteMsecs / 1000;
    const shown = seconds === 1 ? seconds : NumberFormatHelper.format(seconds);
    return types
      .map((type) =>
        type === 'AfterTime'
          ? this.texts.getTranslation('redirect.noAnswerAfter', shown)
          : this.texts.getTranslation(`redirect.${type}`),
      )
      .join(' · ');
  }

  constructor() {
    guardInput({
      name: 'manage-dnd-knock-redirect.options',
      personId: this.personId,
      isInProfile: true,
      isUnsaved: computed(() => this.modified() || !!this.table()?.isUnfinished()),
      isSaving: this.request.running,
      save: () => this.save(),
      undo: () => this.cancel(),
    });
  }

  protected redirect(type: RedirectType, target: RedirectTarget): void {
    this.draft.change(redirectChanges(this.edited(), type, target));
  }

  protected changeRule(rule: RouteRule, on: boolean): void {
    this.draft.change({ [rule]: on });
  }

  protected cancel(): void {
    this.draft.drop();
    this.table()?.forgetAwaited();
    this.clearRedirect.set(false);
    this.problems.set([]);
    this.edits.set(false);
  }

  protected async save(): Promise<void> {
    if (!(await this.pending.settled())) {
      this.refused.emit();
      return;
    }
    if (!this.modify() || !this.modified() || this.request.running()) return;
    const changes = { ...this.draft.changes(), ...(this.clearRedirect() && noRedirects) };
    this.problems.set([]);
    const isSaved = await this.request.run(async () => {
      try {
        await this.updates.updateRoutes(this.personId(), new Map([[this.routeId(), changes]]));
      } catch (error) {
        this.problems.set(errorLines(error));
        throw error;
      }
    }, 'profile.active.route.redirects.failed');
    if (isSaved) this.cancel();
    else this.refused.emit();
  }

  private textOfRules(rules: readonly RouteRule[]): string {
    const say = (rule: RouteRule) => this.texts.getTranslation(`redirect.${rule}`);
    const [on, off] = [true, false].map((wanted) =>
      rules.filter((rule) => this.route()[rule] === wanted).map(say),
    );
    return [...on!, ...off!.map((name) => this.texts.getTranslation('redirect.not', name))].join(', ');
  }
}
