/** Whatever counts visits: the web's script, or one of the phone app's plug-ins behind the same two operations. */
export interface Tracker {
  _trackEvent(category: string, action?: string, label?: string, value?: number): void;
  _trackPageview(page?: string): void;
}

/** The phone app's plug-in for app analytics. */
export interface AppAnalytics {
  logEvent(name: string, params: { action?: string; label?: string; value?: number }): void;
  setCurrentScreen(page?: string): void;
}

type Done = () => void;

/** The older plug-in, in apps that have not been updated. */
export interface OldAnalytics {
  trackEvent(ok: Done, fail: Done, category: string, action?: string, label?: string, value?: number): void;
  trackPage(ok: Done, fail: Done, page?: string): void;
}

/** The module of apps that have neither plug-in. */
export interface AnalyticsModule {
  event(
    category: string,
    action: string | undefined,
    label: string | undefined,
    unused: '',
    value: number | null,
    ok: Done,
    fail: Done,
  ): void;
  view(page: string | undefined, ok: Done, fail: Done): void;
}

declare global {
  interface Window {
    appAnalytics?: AppAnalytics;
    oldAnalytics?: OldAnalytics;
    analyticsModule?: () => AnalyticsModule;
    /** Commands for the web's script, which reads them once it has loaded. */
    analyticsQueue?: unknown[][];
    webAnalytics?: { tracker(account: string): Tracker };
  }
}
