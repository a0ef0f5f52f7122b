import { Component, computed, inject, signal } from '@angular/core';
import { ErrorReportIndicatorComponent } from '#features/diagnostics/shared/error-report-indicator.component';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { TranslatePipe } from '#ui/widgets/translate';
import { DocumentationService } from '../contract/documentation-service';
import { KeyboardKeyComponent } from '../shared/keyboard-key.component';
import { ExampleComponent } from './example';

/** A key within a sentence; a Mac has its own word for the most frequent one. */
@Component({
  selector: 'key-example',
  imports: [KeyboardKeyComponent],
  template: '<keyboard-key [label]="label()" [iconCssClass]="parameters()[\'icon\']" />',
})
export class KeyExampleComponent extends ExampleComponent {
  protected readonly label = computed(() => {
    const { label = '', mac } = this.parameters();
    return { win: label, linux: label, mac: mac ?? (/^(Strg|Ctrl)$/.test(label) ? '⌘' : label) };
  });
}

/** What stands at a message when it is pointed at. */
@Component({
  selector: 'reactions-picture',
  template: `
    @for (emoji of emojis(); track $index) { <span class="btn btn-icon btn-s">{{ emoji }}</span> }
    @for (icon of ['emoji', 'reply', 'edit', 'more']; track icon) {
      <span class="btn btn-icon btn-s"><i [class]="'icon icon-' + icon" aria-hidden="true"></i></span>
    }
  `,
  host: { class: 'popup' },
  styles: ':host { display: inline-flex; } span { border: 0; background: none; }',
})
export class ReactionsPictureComponent extends ExampleComponent {
  protected readonly emojis = computed(() => (this.parameters().emojis ?? '').split(/\s+/).filter(Boolean));
}

const devices: Readonly<Record<string, string>> = {
  app: 'mobile',
  edge: 'globe',
  firefox: 'globe',
  chrome: 'globe',
  safari: 'globe',
  ios: 'mobile',
  android: 'mobile',
};

/** A device on which somebody is logged in. */
@Component({
  selector: 'mfa-device',
  imports: [AvatarPictureComponent],
  template: `<ui-avatar size="l" icon="laptop" [presence]="isOn('offline') ? 'offline' : 'online'" />
    @if (badge(); as icon) { <i [class]="'icon icon-' + icon" aria-hidden="true"></i> {{ parameters().device }} }`,
  styles: ':host { display: flex; align-items: center; gap: var(--space-2); }',
})
export class MfaDeviceComponent extends ExampleComponent {
  protected readonly badge = computed(() => devices[this.parameters().device ?? '']);
}

/** What appears after an error. */
@Component({
  selector: 'error-indicator-example',
  imports: [ErrorReportIndicatorComponent],
  template: '<error-report-indicator isDocuAssociate />',
})
export class ErrorIndicatorExampleComponent extends ExampleComponent {}

const sorts = ['none', 'ascending', 'descending'] as const;

/** The head of a column: each click sorts another way. */
@Component({
  selector: 'table-sort',
  template: `
    <button class="btn btn-icon" type="button" [attr.aria-label]="sort()" (click)="nextTableSort()">
      <i [class]="'icon icon-' + icons[sort()]" aria-hidden="true"></i>
    </button>
  `,
})
export class TableSortComponent extends ExampleComponent {
  protected readonly icons = { none: 'sort', ascending: 'up', descending: 'down' };
  protected readonly sort = signal<(typeof sorts)[number]>('none');

  protected nextTableSort(): void {
    this.sort.update((sort) => sorts[(sorts.indexOf(sort) + 1) % sorts.length]!);
  }
}

/** Who may do what with an entry: some are allowed to, one is not. */
@Component({
  selector: 'access-rights',
  imports: [AvatarPictureComponent, TranslatePipe],
  template: `
    @for (right of rights; track right.who) {
      <div class="line">
        <ui-avatar size="s" [name]="right.who | translate" />
        <span class="grow">{{ right.who | translate }}</span>
        <span [class]="'chip tone-' + (right.deny ? 'danger' : 'success')">
          {{ 'access-control-edit.' + (right.deny ? 'deny' : 'allow') + '.tooltip' | translate }}
        </span>
        @for (action of right.actions; track action) { <span class="chip">{{ action | translate }}</span> }
      </div>
    }
  `,
  styles: ':host { display: grid; gap: var(--space-2); }',
})
export class AccessRightsComponent extends ExampleComponent {
  protected readonly rights = [
    {
      who: 'accessControlAccessRight.everyone',
      deny: false,
      actions: ['accessControlAccessRight.rightRead'],
    },
    { who: 'tour.person.name', deny: false, actions: ['accessControl.write', 'accessControl.delete'] },
    { who: 'tour.person.extra.name', deny: true, actions: ['accessControl.delete'] },
  ];
}

/** All that the glossary explains. */
@Component({
  selector: 'docu-glossary',
  template: `
    <dl>
      @for (item of service.glossaries; track item.identifier) {
        <div><dt>{{ item.term }}</dt><dd>{{ item.description }}</dd></div>
      }
    </dl>
  `,
  styles: `
    dl { display: grid; gap: var(--space-3); margin: 0; }
    dt { font-weight: var(--weight-strong); }
    dd { margin: 0; color: var(--text-muted); }
  `,
})
export class GlossaryComponent extends ExampleComponent {
  protected readonly service = inject(DocumentationService);
}
