import { CdkConnectedOverlay, CdkOverlayOrigin } from '@angular/cdk/overlay';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  effect,
  inject,
  input,
  signal,
  untracked,
  ViewEncapsulation,
  viewChild,
  type WritableSignal,
} from '@angular/core';
import { LoginService } from '#api/contract/login';
import { GlobalSearchService } from '#features/people/contract/search';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { shellClipboard } from '#features/phone-shell/shared/clipboard';
import { systemClock } from '#foundation/clock';
import { PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { IndexedDbFactory } from '#foundation/storage/indexed-db';
import { OsIntegrationService } from '#host/contract/os-integration';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { InputSelectableService } from '#ui/frame/contract/keyboard';
import { AppRef, type HeightByLayout } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { FileUploadService, type UploadSource } from '#ui/frame/contract/upload';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { FileDropDirective } from '#ui/widgets/file-drop';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChatService } from '../contract/chat';
import type { ChatMessageData } from '../contract/chat-message';
import type { MessageBox, MessageBoxInfo } from '../contract/message-box';
import { ChatOutbox } from '../contract/outbox';
import { emojiFinderApp, followPicked } from '../emoji/emoji-picker-app';
import { EmojiPreferences } from '../emoji/emoji-preferences';
import { registerMessageBox } from '../shared/message-boxes';
import { beginningOf, quoteOf } from '../shared/message-parts';
import { react } from '../shared/reactions';
import { BoxFilesComponent } from './box-files.component';
import { BoxUploads } from './box-uploads';
import { Composition } from './composition';
import { type EditorEvents, MessageEditor } from './editor';
import { FavouriteEmojisComponent } from './favourite-emojis.component';
import { HeldMessagesComponent } from './held-messages.component';
import { keepFiles } from './kept-files';
import { MessageBoxMenuComponent } from './message-box-menu.component';
import { MessageSender } from './message-sender';
import { OptionList } from './option-list';
import { injectOptionTypes } from './option-types';
import type { MessageBoxOptionType } from './options';
import { type Pasted, pastedFrom, pastedInPhone } from './pasted';
import { asFile, maxPastedLength, removeTextBaseIndent } from './pasted-text';
import { docOf, toVisibleText } from './schema';
import { withHeld } from './submit';
import { TypingState } from './typing-state';
import { VoiceRecorderComponent } from './voice-recorder.component';
import { WritersComponent } from './writers.component';

const log = getLogger('MessageBox');
const height = { min: 58, max: 315 };
/** There is room for two lines. */
const quoteLength = 1000;

/** The suggestions above a real keyboard are lower than any on the screen. */
const lowestKeyboard = 100;

/** Such a keyboard names no keys, or covers a part of the page. */
function isOnScreen({ code }: KeyboardEvent): boolean {
  const { height, scale } = window.visualViewport ?? { height: innerHeight, scale: 1 };
  return PlatformInfo.isTouch() && (!code || innerHeight - height * scale > lowestKeyboard);
}

/** Where messages are written: below the timeline of a person or a room. */
@Component({
  selector: 'rich-text-editor',
  imports: [
    BoxFilesComponent,
    HeldMessagesComponent,
    MessageBoxMenuComponent,
    FavouriteEmojisComponent,
    CdkConnectedOverlay,
    CdkOverlayOrigin,
    AvatarComponent,
    PopupAnchorDirective,
    TooltipDirective,
    TranslatePipe,
    VoiceRecorderComponent,
    WritersComponent,
  ],
  providers: [MessageSender],
  hostDirectives: [FileDropDirective],
  host: { '[class.dropping]': '!conversation().readOnly && drop.dropping()' },
  templateUrl: './rich-text-editor.component.html',
  styleUrl: './rich-text-editor.component.css',
  encapsulation: ViewEncapsulation.None,
})
export class RichTextEditorComponent implements MessageBox {
  readonly info = input.required<MessageBoxInfo>();
  readonly height = input.required<WritableSignal<HeightByLayout>>();

  private readonly app = inject(AppRef);
  private readonly chat = inject(ChatService);
  private readonly outbox = inject(ChatOutbox);
  private readonly login = inject(LoginService);
  private readonly texts = inject(TranslateService);
  private readonly emojis = inject(EmojiPreferences);
  private readonly search = inject(GlobalSearchService, { optional: true });
  private readonly fileUpload = inject(FileUploadService);
  private readonly features = inject(AccessCheckerService);
  private readonly notifications = inject(NotificationService);
  private readonly system = inject(OsIntegrationService, { optional: true });
  private readonly inputs = inject(InputSelectableService, { optional: true });
  protected readonly sender = inject(MessageSender);
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');
  private readonly place = viewChild.required<ElementRef<HTMLElement>>('editor');
  private readonly recorder = viewChild.required(VoiceRecorderComponent);

  private readonly keptFiles = keepFiles(inject(IndexedDbFactory, { optional: true }), this.app.appId);

  protected readonly conversation = computed(() => this.info().conversation());
  protected readonly draft = computed(() => this.info().draft());
  protected readonly quoteOf = (message: ChatMessageData) => beginningOf(quoteOf(message), quoteLength);
  protected readonly uploads = computed(
    () => new BoxUploads(this.fileUpload, this.info().draft, this.keptFiles),
  );
  /** As soon as there is an editor. */
  protected readonly composition = signal<Composition | undefined>(undefined);
  private readonly hasText = computed(() => !!this.composition()?.hasText());
  protected readonly drop = inject(FileDropDirective);
  protected readonly sendAllowed = computed(() => {
    const { uploadedFiles, updateFor } = this.draft();
    const hasFiles = uploadedFiles.length > 0 || this.uploads().isRunning();
    const isGone = !!updateFor && !this.target();
    return (this.hasText() || hasFiles || !!updateFor) && !isGone && !this.sender.inviting();
  });
  /** The message that is answered or edited, as it is by now; nothing when it was deleted. */
  protected readonly target = computed(() => {
    const { replyTo, updateFor } = this.draft();
    const message = replyTo ?? updateFor;
    return message && this.info().presentOf(message);
  });
  /** Would be lost with the conversation's tab, which keeps everything else that is unsent. */
  private readonly holdsMore = computed(
    () => !this.conversation().readOnly && (this.uploads().isBusy() || !!this.recorder().recordingAudio()),
  );
  protected readonly list = new OptionList();
  private readonly usedEmojis = dataEventToSignal(this.emojis.topEmojis);

  protected readonly optionTypes = injectOptionTypes(() => this.conversation().groupChat);

  private readonly attributes = computed(() => {
    const { recipient } = this.conversation();
    const key = `messagebox.placeholder${recipient ? '.recipient' : ''}`;
    const placeholder = this.texts.getTranslation(key, [recipient]);
    return {
      role: 'textbox',
      'aria-multiline': 'true',
      'aria-label': placeholder,
      'data-placeholder': placeholder,
      'data-empty': String(!this.hasText()),
    };
  });

  protected readonly emojiPopup: PopupSettings = {
    info: () => ({ type: emojiFinderApp }),
    onCreate: (popup) => followPicked(popup, (emoji) => this.insertText(emoji)),
  };

  private editBegins?: Promise<unknown>;
  private readonly typing = new TypingState(systemClock, (state) => {
    const { groupChat, jid, readOnly } = this.conversation();
    if (readOnly) return;
    const told = this.chat.sendTypingIndication(groupChat, jid, state);
    told.catch((error) => log.reason('Typing indication', error)());
  });

  constructor() {
    afterNextRender(() => this.start());
    this.drop.fileDrop.subscribe((files) => this.uploadTransferFiles(files));
    this.app.onClose(() => this.keptFiles?.write([]));
    effect(() => this.composition()?.editor.setAttributes(this.attributes()));
    effect(() => {
      const [present, composition] = [this.target(), this.composition()];
      untracked(() => composition?.followTarget(present));
    });
    effect(() => this.app.closeProhibited.set(this.holdsMore()));
    inject(DestroyRef).onDestroy(() => {
      this.typing.end();
      this.app.closeProhibited.set(false);
      this.composition()?.editor.destroy();
    });
  }

  private start(): void {
    const events: EditorEvents = {
      changed: (typed) => this.changed(typed),
      keyDown: (event) => this.onKeyDown(event),
      paste: (event) => this.onPaste(event),
      focused: (focused) => {
        if (!focused) this.list.close();
        this.typing.update(this.hasText(), focused);
      },
    };
    this.info().draft.update(withHeld);
    const { editorInnerHTML } = this.draft();
    const editor = new MessageEditor(this.place().nativeElement, this.attributes(), events, editorInnerHTML);
    const composition = new Composition(editor, this.info().draft, this.uploads());
    this.composition.set(composition);
    // Before a reload, others may have heard that the user is writing.
    this.typing.update(editor.hasContent, false);
    composition.writeOn();
    const size = new ResizeObserver(() => this.updateHeight());
    size.observe(this.content().nativeElement);
    this.uploads()
      .resume()
      .catch((error) => log.reason('Files that were on their way', error)());
    registerMessageBox(this.app, this);
    const typing = { appRef: this.app, globalPriority: 0, selectInputField: () => this.focus() };
    this.app.onClose(this.inputs?.register(typing) ?? (() => {}));
  }

  private editor(): MessageEditor {
    const editor = this.composition()?.editor;
    if (!editor) throw new Error('The message box is not ready yet');
    return editor;
  }

  private updateHeight(): void {
    const wanted = this.content().nativeElement.offsetHeight;
    // Where it is folded away, it still needs its room to come back.
    if (!wanted) return;
    const pixels = Math.min(height.max, Math.max(height.min, wanted));
    const { Small } = this.height()();
    if (Small !== pixels) this.height().set({ Small: pixels, Medium: pixels, Large: pixels });
  }

  // Writing

  private changed(typed: boolean): void {
    const editor = this.editor();
    if (typed) {
      this.composition()?.keepText();
      this.typing.typed(editor.hasContent);
    }
    if (typed || this.list.visible()) this.list.update(this.optionTypes(), editor.textBeforeCursor);
  }

  private onKeyDown(event: KeyboardEvent): boolean {
    if (event.isComposing) return false;
    const handled = (this.list.visible() && this.onKeyInList(event)) || this.onKeyInText(event);
    if (handled) event.stopPropagation();
    return handled;
  }

  private onKeyInList({ key, shiftKey }: KeyboardEvent): boolean {
    if (this.list.moveByKey(key)) return true;
    if (key === 'Escape') this.list.close();
    else if ((key === 'Enter' || key === 'Tab') && !shiftKey && this.list.focusedIndex() >= 0) this.choose();
    else return false;
    return true;
  }

  private onKeyInText(event: KeyboardEvent): boolean {
    const { key, altKey, code } = event;
    if (key === 'Enter') return this.onEnter(event);
    if (altKey && /^Digit[123]$/.test(code)) {
      const emoji = this.emojis.top(this.usedEmojis() ?? {})[Number(code.at(-1)) - 1];
      if (emoji) this.editor().insertText(emoji);
      return !!emoji;
    }
    if (altKey && /^[fƒ]$/i.test(key)) {
      this.search?.focusGlobalSearch(event);
      return !!this.search;
    }
    const { updateFor, replyTo, quotedMessage } = this.draft();
    if (key === 'ArrowUp' && this.editor().isEmpty && !updateFor && !quotedMessage) return this.editLatest();
    if (key !== 'Escape' || !(updateFor || replyTo)) return false;
    if (updateFor) this.setUpdateFor(undefined);
    else this.setReplyTo(undefined);
    return true;
  }

  /** A keyboard on the screen has no second key for a new line. */
  private onEnter(event: KeyboardEvent): boolean {
    const { shiftKey, ctrlKey, metaKey } = event;
    if (shiftKey || (isOnScreen(event) && !ctrlKey && !metaKey)) this.editor().breakLine();
    else void this.chooseOrSubmit();
    return true;
  }

  /** Whoever is quicker than the list means what it is about to offer. */
  private async chooseOrSubmit(): Promise<void> {
    await this.editBegins;
    await this.list.settled();
    if (this.list.focusedIndex() >= 0) this.choose();
    else this.submitEditorContent();
  }

  protected choose(index?: number): void {
    const taken = this.list.take(index);
    if (!taken) return;
    const { option, typed } = taken;
    const node = typed.type.toNode(option);
    if (node) this.editor().insert(node, typed.replacedCharacters, true);
    else if (option.emoji) {
      this.editor().removeBeforeCursor(typed.replacedCharacters);
      void this.sendQuickReaction(option.emoji);
    }
    this.focus();
  }

  /** Opens the list of persons as if its sign had been typed. */
  protected startOption({ trigger, atLineStart }: MessageBoxOptionType): void {
    const editor = this.editor();
    if (atLineStart) editor.startLine();
    const before = editor.textBeforeCursor;
    editor.insertText(!atLineStart && before && !before.endsWith(' ') ? ` ${trigger}` : trigger);
    this.focus();
  }

  protected startTask(prefix: string): void {
    this.editor().prefix(prefix);
    this.focus();
  }

  private async sendQuickReaction(reaction: string): Promise<void> {
    const message = this.info().latestChatMessage();
    if (!message) return;
    try {
      const added = await react(this.outbox, message, this.login.user.value?.userChatId, { reaction });
      if (added) await this.emojis.rememberReaction(reaction);
    } catch (error) {
      log.reason(`React with emoji ${reaction}`, error)();
      this.notifications.publishError(error);
    }
  }

  // Files

  private onPaste({ clipboardData }: ClipboardEvent): boolean {
    if (!clipboardData) return true;
    const pasted = pastedFrom(clipboardData);
    if (!shellClipboard) this.insertPasted(pasted);
    else void pastedInPhone(pasted, shellClipboard).then((found) => this.insertPasted(found));
    return true;
  }

  private insertPasted({ files, text }: Pasted): void {
    if (files) this.uploadTransferFiles(files);
    else if (
      text.length > maxPastedLength &&
      this.features.isEnabled({ name: 'convertLargeMessageToFile' })
    ) {
      const files = [...this.uploads().completed(), ...this.uploads().unfinished()];
      this.uploadTransferFiles(asFile(text, files));
    } else if (text.trim()) this.editor().insertText(removeTextBaseIndent(text));
  }

  uploadTransferFiles(files: UploadSource | Iterable<UploadSource> | FileList): void {
    if (this.conversation().readOnly) return;
    this.uploads().add(files);
    this.focus();
  }

  // Answering and editing

  setReplyTo(replyTo: ChatMessageData | undefined, quotedText?: string): void {
    this.composition()?.answer(replyTo, quotedText);
    this.focus();
  }

  setUpdateFor(updateFor: ChatMessageData | undefined): void {
    this.composition()?.edit(updateFor);
    this.focus();
  }

  /** What has just been sent may not stand above the box yet. */
  private editLatest(): boolean {
    const latest = this.info().latestOwnChatMessage();
    const { sending } = this.sender;
    if (sending && latest?.stableId === sending.before) {
      this.editBegins = sending.done.then((isSent) => isSent && this.goOnWithLatest());
      return true;
    }
    if (latest) this.setUpdateFor(latest);
    return !!latest;
  }

  /** With what was typed since. */
  private goOnWithLatest(): void {
    const latest = this.info().latestOwnChatMessage();
    const typed = toVisibleText(this.editor().doc);
    this.editor().replace(docOf(''));
    if (latest) this.setUpdateFor(latest);
    if (typed) this.editor().insertText(typed);
  }

  /** It types into whatever has the keyboard. */
  protected async openNativeEmojiPicker(): Promise<void> {
    this.focus();
    try {
      await this.system?.showEmojiPanel();
    } catch (error) {
      this.notifications.publishError(error);
    }
  }

  addText(text: string): void {
    this.editor().startLine();
    this.insertText(text);
  }

  insertText(text: string): void {
    this.editor().insertText(text);
    this.focus();
  }

  focus(): void {
    this.composition()?.editor.focus();
  }

  showNewest(): void {
    this.info().sent();
  }

  // Sending

  protected submitEditorContent(): void {
    const composition = this.composition();
    if (!composition || !this.sendAllowed()) return;
    if (this.uploads().hasFailed()) {
      this.sender.showFailure();
      return;
    }
    this.list.close();
    void this.sender.send(composition, this.info());
    this.typing.typed(false);
    this.focus();
  }
}
