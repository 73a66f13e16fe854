/*
 * Toggles the theme kept in the shell's store; the icon shows where a press leads, a sun while it
 * is dark and a moon otherwise.
 */
import { Moon, Sun } from 'lucide-react';
import { IconButton } from '../ui/controls/IconButton';
import { icon } from '../ui/icons/icon';
import { useShellUi } from '../workbench/shellUi';

const SunIcon = icon(Sun);
const MoonIcon = icon(Moon);

export function ThemeButton() {
  const theme = useShellUi((shell) => shell.theme);
  const toggleTheme = useShellUi((shell) => shell.toggleTheme);
  return (
    <IconButton label="Switch theme" title="Switch theme" onClick={toggleTheme}>
      {theme === 'dark' ? <SunIcon /> : <MoonIcon />}
    </IconButton>
  );
}
