import type { Tracker } from '../platform/outside/analytics.ts';
import { settings } from '../platform/settings.ts';
import { Core } from './core.ts';
import { GC } from './gc.ts';

const ignore = (): void => {};

/**
 * Sends events to the analytics service that the platform provides. Without one, nothing is tracked. Errors never reach
 * the caller.
 */
export const GA = {
  tracker: undefined as Tracker | undefined,
  /**
   * Creates the tracker in a phone app that contains the pages itself and has no analytics plug-in. This game never
   * calls it, so nothing is tracked there.
   */
  init: undefined as (() => void) | undefined,

  /** Selects the tracker: a plug-in or module of the phone app, or the web script. */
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
    // Analytics errors must not affect the game.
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

/** Loads the web analytics script. The page view is sent as soon as it has loaded. */
function loadWebTracker(account = settings.analyticsAccount): void {
  const { analyticsCookieDomain: domain, analyticsScriptUrl: script } = settings;
  if (!account || !script) return;
  window.analyticsQueue ??= [];
  window.analyticsQueue.push(['_setAccount', account]);
  if (domain) window.analyticsQueue.push(['_setDomainName', domain]);
  // Without the query, which may contain the player's API key.
  window.analyticsQueue.push(['_trackPageview', location.pathname]);
  Core.include(script, () => {
    try {
      GA.tracker = window.webAnalytics?.tracker(account);
    } catch {
      // Continue without a tracker.
    }
  });
}

/** Starts analytics on a page outside the game, which has its own account. */
export const startAnalytics = (account: string): void => loadWebTracker(account);
