import type { Tracker } from '../platform/outside/analytics.ts';
import { settings } from '../platform/settings.ts';
import { Core } from './core.ts';
import { GC } from './gc.ts';

const ignore = (): void => {};

/** The one door to whatever counts visits. Without a tracker nothing is counted, and no trouble reaches a caller. */
export const GA = {
  tracker: undefined as Tracker | undefined,
  /** In an app that holds the pages itself, somebody has to ask for the tracker. */
  init: undefined as (() => void) | undefined,

  /** Takes what the platform offers: one of the app's plug-ins, its own module, or the web's script. */
  start(): void {
    const { native } = GC;
    const fromModule = (): void => {
      GA.tracker = moduleTracker();
    };
    GA.tracker = pluginTracker();
    if (GA.tracker) return;
    if (native.inline) GA.init = fromModule;
    else if (native.ready) fromModule();
    else loadWebTracker();
  },

  track(category: string, action?: string, label?: string, value?: number): void {
    safely((tracker) => tracker._trackEvent(category, action, label, value));
  },

  view(page?: string): void {
    safely((tracker) => tracker._trackPageview(page));
  },
};

function safely(count: (tracker: Tracker) => void): void {
  try {
    if (GA.tracker) count(GA.tracker);
  } catch {
    // The game goes on uncounted.
  }
}

function pluginTracker(): Tracker | undefined {
  const { appAnalytics: plugin, oldAnalytics: older } = window;
  if (plugin) {
    return {
      _trackEvent: (category, action, label, value) =>
        plugin.logEvent(category, {
          ...(action && { action }),
          ...(label && { label }),
          ...(value && { value }),
        }),
      _trackPageview: (page) => plugin.setCurrentScreen(page),
    };
  }
  return (
    older && {
      _trackEvent: (...event) => older.trackEvent(ignore, ignore, ...event),
      _trackPageview: (page) => older.trackPage(ignore, ignore, page),
    }
  );
}

function moduleTracker(): Tracker | undefined {
  try {
    const module = window.analyticsModule?.();
    return (
      module && {
        _trackEvent: (category, action, label, value) =>
          module.event(category, action, label, '', typeof value === 'number' ? value : null, ignore, ignore),
        _trackPageview: (page) => module.view(page, ignore, ignore),
      }
    );
  } catch {
    return undefined;
  }
}

/** The visit itself is counted as soon as the script has loaded. */
function loadWebTracker(account = settings.analyticsAccount): void {
  const { analyticsCookieDomain: domain, analyticsScriptUrl: script } = settings;
  if (!account || !script) return;
  window.analyticsQueue ??= [];
  window.analyticsQueue.push(['_setAccount', account]);
  if (domain) window.analyticsQueue.push(['_setDomainName', domain]);
  // Without the query, which may carry the player's key.
  window.analyticsQueue.push(['_trackPageview', location.pathname]);
  Core.include(script, () => {
    try {
      GA.tracker = window.webAnalytics?.tracker(account);
    } catch {
      // There is no tracker then.
    }
  });
}

/** Counts the visits of a page outside the game, which has an account of its own. */
export const startAnalytics = (account: string): void => loadWebTracker(account);
