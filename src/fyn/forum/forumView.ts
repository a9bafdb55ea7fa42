import { mainArea } from '../ui/screen/screen.ts';
import { kp_fyn_forums } from './home.ts';
import { kp_fyn_thread } from './thread.ts';
import { kp_fyn_threads } from './threads.ts';

/** Opens the forums: a thread, a page of a topic, or all topics. */
export function openForum({
  sid,
  tid,
  page = '0',
}: {
  sid?: string;
  tid?: string;
  page?: string;
} = {}): void {
  if (sid) kp_fyn_thread.on(mainArea(), { threadId: sid });
  else if (tid)
    kp_fyn_threads.on(mainArea(), { topicId: tid, page: Math.max(Number.parseInt(page, 10) || 0, 0) });
  else kp_fyn_forums.on(mainArea());
}
