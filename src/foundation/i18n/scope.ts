import { DesktopShellFlags, MobileNativeHelper } from '../platform/shell';
import { UrlHelper } from '../platform/url';

const scopes = ['desktop', 'nativeIos', 'nativeAndroid', 'web'] as const;

/** The shell that people see around the user interface; some texts differ by it. */
export type Scope = (typeof scopes)[number];

/** The names under which the phone shells' framework asks for our pages. */
const aliases: Readonly<Record<string, Scope>> = { android: 'nativeAndroid', ios: 'nativeIos' };

export function scopeOf(asked: string | undefined, shell: Scope): Scope {
  return scopes.find((scope) => scope === asked) ?? aliases[asked ?? ''] ?? shell;
}

function currentShell(): Scope {
  if (DesktopShellFlags.desktopHost) return 'desktop';
  if (MobileNativeHelper.nativeIos) return 'nativeIos';
  return MobileNativeHelper.nativeAndroid ? 'nativeAndroid' : 'web';
}

export const TranslationScope = {
  translationScopes: new Set<Scope>(scopes),
  translationScope: scopeOf(UrlHelper.getCurrentQueryParameter('translationScope'), currentShell()),
  layoutDebugView: UrlHelper.getCurrentQueryParameter('layoutDebug') === 'true',
};
