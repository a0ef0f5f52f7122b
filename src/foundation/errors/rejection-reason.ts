import type { ShownError } from '../contract/errors';
import { hasText } from '../equality/presence';
import { logStringify } from '../log/log-text';

/** A reason as plain data, as it crosses a window boundary. */
export interface RejectionReasonJson extends ShownError {
  isError: boolean;
  error?: string;
  reasonStr?: string;
  hasTitle?: boolean;
  innerRejectionReasons?: RejectionReasonJson[];
}

interface Fields extends ShownError {
  readonly isError: boolean;
  readonly error?: Error | string;
  readonly reasonStr?: string;
  readonly innerRejectionReasons?: readonly RejectionReason[];
}

/** Wraps whatever went wrong together with what to show about it. */
export class RejectionReason extends Error implements Readonly<ShownError> {
  static from(reason: unknown, shown: ShownError = {}): RejectionReason {
    if (!RejectionReason.isRejectionReason(reason)) {
      const error = reason instanceof Error ? reason : undefined;
      return new RejectionReason({ ...shown, error, isError: !!error, reasonStr: logStringify(reason) });
    }
    const { error, hideReason, reasonStr, innerRejectionReasons = [] } = reason;
    return new RejectionReason({
      ...shown,
      error,
      hideReason,
      reasonStr,
      isError: error instanceof Error,
      innerRejectionReasons: [...innerRejectionReasons, reason],
    });
  }

  /** The text is for developers; people read the words of whoever has refused, if there are any. */
  static internal(text: string, title?: string): RejectionReason {
    return RejectionReason.from(new Error(text), { title, hideReason: true });
  }

  static isRejectionReason(value: unknown): value is RejectionReason {
    return value instanceof RejectionReason;
  }

  static fromJson(json: RejectionReasonJson): RejectionReason {
    const inner = json.innerRejectionReasons;
    return new RejectionReason({
      ...json,
      innerRejectionReasons: inner?.length ? inner.map(RejectionReason.fromJson) : undefined,
    });
  }

  readonly hideReason: boolean;
  readonly title?: string;
  readonly titleKey?: string;
  readonly titleArgs?: unknown;
  readonly silentError: boolean;
  readonly isError: boolean;
  /** After crossing a window boundary only its text is left. */
  readonly error?: Error | string;
  /** One line for logs, and the detail that users see. */
  readonly reasonStr?: string;
  /** The reasons that this one wraps, innermost first. */
  readonly innerRejectionReasons?: readonly RejectionReason[];

  private constructor(fields: Fields) {
    super();
    this.hideReason = fields.hideReason ?? false;
    this.title = fields.title;
    this.titleKey = fields.titleKey;
    this.titleArgs = fields.titleArgs;
    this.silentError = fields.silentError ?? false;
    this.isError = fields.isError;
    this.error = fields.error;
    this.reasonStr = fields.reasonStr;
    this.innerRejectionReasons = fields.innerRejectionReasons;
    // The trace that helps is the one of the failure inside.
    const { name, message, stack } = (fields.error instanceof Error ? fields.error : {}) as Error;
    Object.assign(this, { name, message, stack });
  }

  get hasTitle(): boolean {
    return hasText(this.title) || hasText(this.titleKey);
  }

  toJson(): RejectionReasonJson {
    const { hideReason, title, titleKey, titleArgs, silentError, isError, reasonStr, hasTitle } = this;
    return {
      hideReason,
      title,
      titleKey,
      titleArgs,
      silentError,
      isError,
      reasonStr,
      hasTitle,
      error: String(this.error),
      innerRejectionReasons: this.innerRejectionReasons?.map((reason) => reason.toJson()),
    };
  }

  /** For log lines; the arguments of the title may be private. */
  override toString(): string {
    return [this.title || this.titleKey, this.reasonStr].filter(hasText).join(': ') || 'RejectionReason';
  }
}
