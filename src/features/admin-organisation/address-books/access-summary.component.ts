import { Component, computed, inject } from '@angular/core';
import type { AccessControlAccessRight } from '#api/messages/address-books';
import { FormFieldBase } from '#ui/forms/fields/form-field';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { TranslatePipe } from '#ui/widgets/translate';

/** One entry of the access rights in a line: who, and what they may or may not do. */
@Component({
  selector: 'access-summary',
  imports: [EntityDisplayComponent, TranslatePipe],
  template: `
    @if (entry(); as entry) {
      <span class="line">
        <i
          role="img"
          [class]="'icon icon-s ' + (entry.deny ? 'icon-lock tone-danger' : 'icon-success tone-success')"
          [attr.aria-label]="(entry.deny ? 'access-control-edit.deny.tooltip' : 'access-control-edit.allow.tooltip') | translate"
        ></i>
        @if (entry.everyone) {
          {{ 'accessControlAccessRight.everyone' | translate }}
        } @else {
          @if (entry.userDetachedId > 0) { <entity-display className="User" [id]="entry.userDetachedId" /> }
          @if (entry.groupDetachedId > 0) { <entity-display className="Group" [id]="entry.groupDetachedId" /> }
        }
        <span class="muted">{{ rights() }}</span>
      </span>
    }
  `,
  styles: `
    .line { flex-wrap: wrap; }
    .icon { color: var(--tone); }
  `,
})
export class AccessSummaryComponent extends FormFieldBase<boolean> {
  private readonly around = inject(FormStateDirective).state;
  protected readonly entry = computed(() =>
    this.around().value<AccessControlAccessRight>((this.field() ?? '').replace(/\.\w+$/, '')),
  );
  protected readonly rights = computed(() => {
    const { rightMask = 0, rightRead } = this.entry() ?? {};
    const keys = [
      rightRead && 'accessControlAccessRight.rightRead',
      rightMask & 4 && 'accessControl.write',
      rightMask & 8 && 'accessControl.delete',
    ].filter((key) => typeof key === 'string');
    return keys.map((key) => this.texts.getTranslation(key)).join(', ');
  });
}
