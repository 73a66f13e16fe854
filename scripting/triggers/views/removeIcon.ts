/*
 * Exports Lucide's trash glyph, wrapped by the shared `icon` helper, as one component.
 */
import { Trash2 } from 'lucide-react';
import { icon } from '../../../ui/icons/icon';

export const RemoveIcon = icon(Trash2, 13);
