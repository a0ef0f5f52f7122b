import { Component, computed, effect, inject, resource } from '@angular/core';
import { ScriptTemplateClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/messages/data-access';
import { ScriptDeviceNamedSoundfile } from '#api/messages/devices';
import type { EntityId } from '#api/messages/envelope';
import { ScriptTemplate } from '#api/messages/voice-menus';
import { FormStateDirective, FormTabDirective } from '#ui/forms/fields/form-state.directive';
import { LookupEditComponent } from '#ui/forms/fields/lookup-edit.component';
import { OptionEditComponent } from '#ui/forms/fields/option-edit.component';
import { TextEditComponent } from '#ui/forms/fields/text-edit.component';

const sounds = 'device.customSoundfileFields';

/** The fields that the chosen template asks for. What was written stays when another template has the same field. */
@Component({
  selector: 'custom-fields',
  imports: [LookupEditComponent, OptionEditComponent, TextEditComponent],
  host: { class: 'stack' },
  template: `
    @for (group of groups(); track group.name) {
      @if (group.name) { <h3 class="title">{{ group.name }}</h3> }
      @for (text of group.texts; track text.name) {
        @let path = 'device.customStringFields[' + text.name + ']';
        @if (text.optionsList?.length) {
          <option-edit
            [field]="path"
            [label]="text.displayName ?? ''"
            [labelDescriptionKey]="text.description"
            [nullable]="!text.required"
            [options]="optionsOf(text)"
          />
        } @else {
          <text-edit
            [field]="path"
            [label]="text.displayName ?? ''"
            [labelDescriptionKey]="text.description"
            [nullable]="!text.required"
            [multiline]="text.multiline"
            [monospaced]="text.html || text.ftl"
            [password]="text.password"
          />
        }
      }
      @for (sound of group.sounds; track sound.name) {
        <lookup-edit
          className="SoundFile"
          [label]="sound.displayName ?? ''"
          [labelDescriptionKey]="sound.description"
          [nullable]="!sound.required"
          [modify]="form().modify()"
          [externalErrors]="form().field(pathOf(sound.name)).errors()"
          [value]="soundOf(sound.name)"
          (valueChange)="setSound(sound.name, $event)"
        />
      }
    }
  `,
})
export class CustomFieldsComponent {
  protected readonly form = inject(FormStateDirective).state;
  private readonly service = new ScriptTemplateClientService(inject(ApiClientService));
  private readonly known = new Map<number, ScriptTemplate>();
  private readonly template = resource({
    params: () => this.form().value<number>('device.scriptTemplateId') || undefined,
    loader: async ({ params: id }) => {
      const known = this.known.get(id);
      if (known) return known;
      const { full = [] } = await this.service.query(DaoQueryRequest.of({ ids: [id] }));
      const [template] = full;
      if (!(template instanceof ScriptTemplate)) return undefined;
      this.known.set(id, template);
      return template;
    },
  });

  protected readonly groups = computed(() => {
    const template = this.template.hasValue() ? this.template.value() : undefined;
    const [strings, files] = [template?.customStringFields ?? [], template?.customSoundfileFields ?? []];
    const names = new Set([...strings, ...files].map(({ grouping }) => grouping ?? ''));
    return [...names].map((name) => ({
      name,
      texts: strings.filter(({ grouping = '' }) => grouping === name),
      sounds: files.filter(({ grouping = '' }) => grouping === name),
    }));
  });
  private readonly chosen = computed(
    () => this.form().value<readonly ScriptDeviceNamedSoundfile[]>(sounds) ?? [],
  );

  constructor() {
    const tab = inject(FormTabDirective, { optional: true });
    // They are a list for the form, which can't know which ones the template wants in it.
    effect((onCleanup) => {
      const wanted = this.groups().flatMap(({ sounds }) => sounds.filter(({ required }) => required));
      const missing = wanted.filter(({ name }) => !this.soundOf(name));
      const places = missing.map(({ name }) => ({
        path: this.pathOf(name),
        tab: tab?.name(),
        required: true,
      }));
      onCleanup(this.form().show(...places));
    });
  }

  protected pathOf(sound: string | undefined): string {
    return `${sounds}[${sound}]`;
  }

  protected optionsOf({ optionsDisplayValues: labels, optionsList }: Options) {
    return optionsList?.map((value, i) => ({ value, label: labels?.[i] || value }));
  }

  protected soundOf(name: string | undefined): EntityId | undefined {
    return this.chosen().find((sound) => sound.name === name)?.soundfileId;
  }

  protected setSound(name: string | undefined, id: EntityId | undefined): void {
    const others = this.chosen().filter((sound) => sound.name !== name);
    const present = this.chosen().find((sound) => sound.name === name);
    const sound = id && ScriptDeviceNamedSoundfile.of({ ...present, name, soundfileId: Number(id) });
    this.form()
      .field(sounds)
      .set(sound ? [...others, sound] : others);
  }
}

interface Options {
  readonly optionsList?: readonly (string | undefined)[];
  readonly optionsDisplayValues?: readonly (string | undefined)[];
}
