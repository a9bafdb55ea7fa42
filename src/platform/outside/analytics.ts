/** Whatever counts visits: the web's script, or one of the phone app's plug-ins behind the same two operations. */
export interface Tracker {
  _trackEvent(category: string, action?: string, label?: string, value?: number): void;
  _trackPageview(page?: string): void;
}
