export type LinkType =
  'Unknown' | 'Image' | 'Website' | 'Text' | 'Video' | 'Audio' | 'AudioWithThumbnail' | 'Pdf' | 'Archive';

/** A link or a file that somebody has sent. */
export interface LinkPreview {
  readonly title?: string;
  readonly description?: string;
  readonly linkType: LinkType;
  /** The server vouches for the address. */
  readonly trustedUrl: boolean;
  readonly url?: string;
  /** Of what lies at the address. */
  readonly mimeType?: string;
  readonly trustedThumbnailUrl?: string;
  /** Lies on the user's own server. */
  readonly local: boolean;
  readonly fileName?: string;
  /** As it stands in the text. */
  readonly shortenUrl?: string;
  /** The piece of the message's text that the link replaces. */
  readonly contentFragment?: string;
  readonly msgDatabaseId?: string;
  readonly msgStableId?: string;
  readonly trustedPreviewUrl?: string;
  readonly previewMimeType?: string;
}
