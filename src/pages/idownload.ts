/*
 * Redirects an invited visitor with `I` as sender, so Android reports `I-AN-SMS`.
 */
import { invited } from './landing.ts';

invited('I');
