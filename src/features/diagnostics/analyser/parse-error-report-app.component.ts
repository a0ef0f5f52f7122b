import { Component, computed, inject, signal } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { AppRef } from '#ui/frame/contract/layout';
import { downloadBlob } from '#ui/frame/shared/download';
import { FileDropDirective } from '#ui/widgets/file-drop';
import {
  androidMappings,
  architectures,
  type Build,
  createMapUrls,
  editions,
  operatingSystems,
} from './builds';
import { parseReportError, type StackPointer } from './report';
import { applyReplacements, besideScripts, SourceMaps } from './source-maps';
import { TestFailuresComponent } from './test-failures.component';

const log = getLogger('ErrorReportAnalyser');

/** For developers: turns the places in the scripts that an error report names into places in the sources. */
@Component({
  selector: 'parse-error-report-app',
  imports: [ClipboardButtonComponent, TestFailuresComponent],
  hostDirectives: [FileDropDirective],
  host: { '[class.over]': 'drop.dropping()' },
  templateUrl: './parse-error-report-app.component.html',
  styles: `
    :host { display: grid; align-content: start; gap: var(--space-4); padding: var(--space-4); }
    :host(.over) { outline: 2px dashed var(--accent); outline-offset: -4px; }
    textarea { min-height: 14rem; font-family: monospace; white-space: pre; }
    .line { flex-wrap: wrap; }
    .input { width: auto; }
    label.line { white-space: nowrap; }
    .part { width: 5rem; }
    ul { overflow-wrap: anywhere; }
  `,
})
export class ParseErrorReportAppComponent {
  /** The host's own log says more. */
  protected readonly canAnalyse = !DesktopShellFlags.desktopHost;
  protected readonly parts = ['major', 'minor', 'patch'] as const;
  protected readonly choices = [
    { name: 'os', label: 'System', values: operatingSystems },
    { name: 'arch', label: 'Architecture', values: architectures },
    { name: 'edition', label: 'Edition', values: Object.keys(editions) },
  ] as const;

  protected readonly errorText = signal('');
  protected readonly build = signal<Build>({});
  /** The maps beside this page's own scripts, for a report from the very same build. */
  protected readonly localOnly = signal(false);
  protected readonly mapUrls = computed(() => this.urlsOf(this.build()));
  protected readonly additionalMapFiles = computed(() => androidMappings(this.mapUrls()));
  protected readonly parsing = signal(false);
  protected readonly info = signal('');
  protected readonly parsedError = signal<string | undefined>(undefined);
  protected readonly drop = inject(FileDropDirective);

  private pointers: readonly StackPointer[] = [];
  protected readonly maps = new SourceMaps();

  constructor() {
    const app = inject(AppRef);
    app.setTitle('app.ParseErrorReportAppComponent', undefined, 'icon-search');
    app.setLayoutingPreferences({ sizes: [{ width: 1000, height: 600 }] });
    this.drop.fileDrop.subscribe((files) => void this.convertAll([...files]));
  }

  protected change(field: keyof Build, value: string): void {
    const known = (this.parts as readonly string[]).includes(field) ? Number(value) : value || undefined;
    this.build.update((build) => ({ ...build, [field]: known }));
  }

  protected analyze(): Promise<void> {
    const report = parseReportError(this.errorText());
    if (report) {
      const { major, minor, patch, os = 'Windows', arch = 'x64', edition } = report.build;
      this.build.update((before) => ({
        major: major || before.major,
        minor: minor || before.minor,
        patch: patch || before.patch,
        os,
        arch,
        edition,
      }));
    }
    this.pointers = report?.stackInfo ?? [];
    return this.parse();
  }

  protected async parse(): Promise<void> {
    this.info.set('');
    if (!this.pointers.length) {
      this.parsedError.set('No stack to parse');
      return;
    }
    if (!this.mapUrls().length) {
      this.info.set('Could not determine map URLs');
      return;
    }
    const text = this.errorText();
    this.parsing.set(true);
    try {
      this.parsedError.set(await this.convert(text, this.pointers, this.build()));
    } catch (error) {
      this.info.set(`A source map is damaged: ${error}`);
    } finally {
      this.parsing.set(false);
    }
  }

  private async convertAll(files: readonly File[]): Promise<void> {
    for (const file of files) await this.convertAndDownload(file);
  }

  /** Leaves what stands on the screen alone. */
  protected async convertAndDownload(file: File | undefined): Promise<void> {
    if (!file) return;
    const step = `Converting ${file.name}`;
    log.i(step)();
    try {
      const text = await file.text();
      const report = parseReportError(text);
      if (!report || !this.urlsOf(report.build).length) {
        log.e(`${step} - Could not determine source map urls`)();
        this.info.set(`${file.name} does not say which build it is from`);
        return;
      }
      const converted = await this.convert(text, report.stackInfo, report.build);
      await downloadBlob(new Blob([converted], { type: 'text/plain;charset=utf-8' }), `parsed-${file.name}`);
    } catch (error) {
      log.reason(step, error)();
    }
  }

  private async convert(text: string, pointers: readonly StackPointer[], build: Build): Promise<string> {
    return applyReplacements(text, await this.maps.getReplacements(this.urlsOf(build), pointers, build));
  }

  private urlsOf(build: Build): readonly string[] {
    return this.localOnly() ? [besideScripts()] : createMapUrls(build);
  }
}
