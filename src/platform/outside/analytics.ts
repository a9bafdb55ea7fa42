/** The common interface of all analytics services: the web script and the plug-ins of the phone app. */
export interface Tracker {
  _trackEvent(category: string, action?: string, label?: string, value?: number): void;
  _trackPageview(page?: string): void;
}

/** The phone app's analytics plug-in. */
export interface AppAnalytics {
  logEvent(name: string, params: { action?: string; label?: string; value?: number }): void;
  setCurrentScreen(page?: string): void;
}

type Done = () => void;

/** The older plug-in, for apps that have not been updated. */
export interface OldAnalytics {
  trackEvent(ok: Done, fail: Done, category: string, action?: string, label?: string, value?: number): void;
  trackPage(ok: Done, fail: Done, page?: string): void;
}

/** The analytics module of apps that have neither plug-in. */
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
    /** Commands for the web script, which runs them once it has loaded. */
    analyticsQueue?: unknown[][];
    webAnalytics?: { tracker(account: string): Tracker };
  }
}
