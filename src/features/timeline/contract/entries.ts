export * from '../entries/call-entries';
export * from '../entries/chat-entries';
export * from '../entries/entry';
export type { LinkPreview, LinkType } from '../entries/link-preview';
