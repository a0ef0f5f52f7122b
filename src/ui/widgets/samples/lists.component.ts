import { Component, signal } from '@angular/core';
import { AvatarPictureComponent } from '../avatar';
import { type Choice, ComboboxComponent } from '../combobox';
import { FoldComponent } from '../fold';
import { KeyListDirective, KeyListItemDirective } from '../key-list';
import { TabDirective, TabPanelDirective, TabsDirective } from '../tabs';

/** Rows, tabs, tables and a choice among many. */
@Component({
  selector: 'list-samples',
  imports: [
    AvatarPictureComponent,
    ComboboxComponent,
    FoldComponent,
    KeyListDirective,
    KeyListItemDirective,
    TabDirective,
    TabPanelDirective,
    TabsDirective,
  ],
  templateUrl: './lists.component.html',
})
export class ListSamplesComponent {
  protected readonly tab = signal('all');
  protected readonly device = signal('Headset');
  protected readonly devices = ['Headset', 'Tischtelefon', 'Mobil'];

  protected readonly person = signal<number | undefined>(141);
  protected readonly people: readonly Choice<number>[] = [
    { value: 143, label: 'Anna Berg', detail: '143' },
    { value: 154, label: 'Clara Nguyen', detail: '154' },
    { value: 146, label: 'David Okafor', detail: '146' },
    { value: 141, label: 'Jonas Keller', detail: '141' },
    { value: 160, label: 'Katharina von Hohenfels-Werdenberg', detail: '160' },
  ];
  protected readonly calls = [
    { who: 'Anna Berg', face: 'anna', device: 'Headset', count: 38 },
    { who: 'David Okafor', face: 'david', device: 'Tischtelefon', count: 21 },
    { who: 'Miriam Yılmaz', face: 'miriam', device: 'Headset', count: 54 },
  ];
}
