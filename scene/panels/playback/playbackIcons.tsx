/*
 * Filled icons in the text colour, with the record dot smaller than the other two.
 */
import { Circle, Pause, Play } from 'lucide-react';
import { icon } from '../../../ui/icons/icon';

const filled = { fill: 'currentColor' };

export const PlayIcon = icon(Play, 14, filled);
export const PauseIcon = icon(Pause, 14, filled);
export const RecordDotIcon = icon(Circle, 8, filled);
