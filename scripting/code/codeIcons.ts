/*
 * Wraps lucide's plus glyph with the shared icon helper, passing 14.
 */
import { Plus } from 'lucide-react';
import { icon } from '../../ui/icons/icon';

export const PlusIcon = icon(Plus, 14);
