import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, inject, signal } from '@angular/core';
import { DialogService } from '../dialog';
import { QrCodeComponent } from '../qr-code';
import { ToastComponent } from '../toast';
import { TooltipDirective } from '../tooltip';

/** What floats, and what says how things stand. */
@Component({
  selector: 'floating-samples',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, QrCodeComponent, ToastComponent, TooltipDirective],
  templateUrl: './floating.component.html',
})
export class FloatingSamplesComponent {
  protected readonly answer = signal<boolean | undefined>(undefined);
  protected readonly saved = signal(true);
  private readonly dialogs = inject(DialogService);

  protected async ask(): Promise<void> {
    const confirmed = await this.dialogs.ask({
      title: 'Trotzdem abmelden?',
      text: 'Sie telefonieren gerade mit Anna Berg. Beim Abmelden wird das Gespräch beendet.',
      confirm: 'Auflegen und abmelden',
      cancel: 'Angemeldet bleiben',
      tone: 'danger',
    });
    this.answer.set(confirmed);
  }
}
