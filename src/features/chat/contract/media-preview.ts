import type { AppType } from '#ui/frame/contract/layout';

export interface PreviewImage {
  readonly name: string;
  readonly url: string;
  readonly downloadUrl?: string;
}

export interface MediaPreviewSettings {
  readonly images: readonly PreviewImage[];
  readonly selectedIndex: number;
}

export const mediaPreviewApp: AppType<MediaPreviewSettings> = {
  name: 'MediaPreview',
  load: () => import('../media/media-preview.component').then((file) => file.MediaPreviewComponent),
};
