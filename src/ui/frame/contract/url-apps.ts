/** Opens an app as the query of a link says, and answers the names of the parameters that it has used. */
export type UrlAppCreator = (query: URLSearchParams) => readonly string[] | Promise<readonly string[]>;

/** Brings forward what shows that already; false when there is none. */
export type UrlAppFinder = (query: URLSearchParams) => Promise<boolean>;

/**
 * Links into the application: the parameter "app" names what they lead to. Beside the names of app types there are
 * "Timeline" (jid, room, call, settings), "Contacts" (search, list), "User" (id), "GlobalSearch", "UnifiedSettingsApp"
 * (section, profile) and "Docu" (article, chapter), for which their features register creators.
 */
export abstract class AppFromUrlOpenerService {
  /** For apps that need more than their name; all others are found by the name of their type. */
  abstract registerCustomAppCreator(appName: string, creator: UrlAppCreator, finder?: UrlAppFinder): void;
  /** Takes an address or a bare query. False when it leads to nothing that this window knows. */
  abstract openAppFromUrl(address: string): Promise<boolean>;
  abstract focusAppFromUrl(address: string): Promise<boolean>;
  /** For text that somebody typed or pasted; false when it is no link into this application. */
  abstract openMyUrl(text: string): boolean;
}
