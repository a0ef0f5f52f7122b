import { Component, computed, inject } from '@angular/core';
import { LayoutManagerImpl } from '../layout-manager';
import { spaceToStyles } from '../pass/styles';

const colors = { area: 'steelblue', title: 'seagreen', decorator: 'darkorange', app: 'crimson' };

/** Draws what the last layout pass decided over the window: a frame and a name for each place. */
@Component({
  selector: 'layout-debugger',
  template: `
    @for (box of boxes(); track box.name) {
      <div [style]="box.styles" [style.--box]="box.color"><span>{{ box.name }}</span></div>
    }
  `,
  styles: `
    :host { display: contents; }
    div {
      padding: 0 !important;
      overflow: hidden;
      outline: 1px solid var(--box);
      outline-offset: -1px;
      background: color-mix(in srgb, var(--box) 8%, transparent);
      pointer-events: none;
    }
    span { position: absolute; inset: auto 0 0 auto; padding: 0 4px; background: var(--box); color: white; font: 11px monospace; }
  `,
})
export class LayoutDebuggerComponent {
  private readonly results = inject(LayoutManagerImpl).state.results;
  protected readonly boxes = computed(() => {
    const { areaOutput, titleBarOutput, decoratorOutput, appOutput } = this.results.output.result;
    const places = [
      ...areaOutput.map(({ areaType, space }) => ({ name: areaType, space, color: colors.area })),
      ...titleBarOutput.map(({ selectedAppId, space }) => ({
        name: `title of ${selectedAppId}`,
        space,
        color: colors.title,
      })),
      ...decoratorOutput.map(({ appId, top, space }) => ({
        name: `${top ? 'above' : 'below'} ${appId}`,
        space,
        color: colors.decorator,
      })),
      ...appOutput.map(({ id, space }) => ({ name: id, space, color: colors.app })),
    ];
    return places.map(({ space, ...place }) => ({
      ...place,
      styles: { ...spaceToStyles(space), 'z-index': '9000' },
    }));
  });
}
