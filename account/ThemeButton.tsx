import { Moon, Sun } from 'lucide-react';
import { useShellUi } from '../shell/store/shellUi';
import { IconButton } from '../ui/controls/IconButton';
import { icon } from '../ui/icons/icon';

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
