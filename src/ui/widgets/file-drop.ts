import { Directive, output, signal } from '@angular/core';

/** Takes files that are let go over its element: `<div (fileDrop)="take($event)">`. */
@Directive({
  selector: '[fileDrop]',
  exportAs: 'fileDrop',
  host: {
    '(dragenter)': 'over($event)',
    '(dragover)': 'over($event)',
    '(dragleave)': 'dropping.set(false)',
    '(drop)': 'drop($event)',
  },
})
export class FileDropDirective {
  readonly fileDrop = output<FileList>();
  /** Somebody holds files above it. */
  readonly dropping = signal(false);

  protected over(event: DragEvent): void {
    if (!event.dataTransfer?.types.includes('Files')) return;
    event.preventDefault();
    this.dropping.set(true);
  }

  protected drop(event: DragEvent): void {
    this.dropping.set(false);
    if (!event.dataTransfer?.files.length) return;
    event.preventDefault();
    this.fileDrop.emit(event.dataTransfer.files);
  }
}
