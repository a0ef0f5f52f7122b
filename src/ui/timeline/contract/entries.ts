export * from '../entries/call-entries';
export * from '../entries/chat-entries';
export { chatMessageGroupInfo } from '../entries/chat-group-info';
export * from '../entries/entry';
export type { LinkPreview, LinkType } from '../entries/link-preview';
