/*
 * Redirects an invited visitor with `AN` as sender, so an iPhone reports `AN-I-SMS`.
 */
import { invited } from './landing.ts';

invited('AN');
