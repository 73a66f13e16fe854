/*
 * Runs the home screen in a real browser and drives it by keyboard and mouse. Elements are found
 * by role and accessible name, so changing a label can fail these tests even where behaviour stays
 * the same. The tests share localStorage and the useHomeScreen store, which are both reset before
 * each one. Callbacks are mocks, and what they receive tells which choice reached the caller.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { defaultManifest } from '../../document/manifest/defaultManifest';
import {
  buildTemplateEntry,
  listTemplates,
  type TemplateEntry,
} from '../../import/templates/templateCatalogue';
import { mount } from '../../ui/testing/mount';
import { addRecentProject } from '../recents/recentProjects';
import { HomeLayout } from './HomeLayout';
import { useHomeScreen } from './homeScreen';
import { NewFilterDialog } from './NewFilterDialog';
import { TemplatesSection } from './templates/TemplatesSection';
import { isHandAuthored } from './templates/templateRows';

/**
 * The source is written after the spread so that it replaces whatever buildTemplateEntry put
 * there.
 */
const template = (name: string, source: TemplateEntry['source'] = 'template') => ({
  ...buildTemplateEntry(name.toLowerCase(), name, { ...defaultManifest, displayName: name }),
  source,
});
/**
 * The fixture sits at index 1, between two ordinary templates; the gallery test relies on that
 * position and on the counts 2 and 3.
 */
const catalogue = [template('Ears'), template('Fixture', 'fixture'), template('Hat')];

beforeEach(() => {
  localStorage.clear();
  // The store is created once per module, so a section or query set by one test would otherwise
  // still be there in the next.
  useHomeScreen.setState(useHomeScreen.getInitialState());
});

const option = (name: RegExp) => page.getByRole('option', { name });
const button = (name: string | RegExp) => page.getByRole('button', { name });

/** Presses Ctrl+K and tells whether the page took the key. */
function pressSearchKey(): boolean {
  // Without cancelable, preventDefault has no effect and defaultPrevented would stay false.
  // Dispatching is synchronous, so the handlers have run by the time it is read.
  const press = new KeyboardEvent('keydown', { key: 'k', ctrlKey: true, cancelable: true });
  window.dispatchEvent(press);
  return press.defaultPrevented;
}

test('Ctrl+K goes to the search of the section that shows, if it has one', async () => {
  mount(<HomeLayout />);
  for (const [section, field] of [
    ['Projects', 'Search projects'],
    ['My Library', 'Search your library'],
    ['Templates', 'Search templates'],
  ] as const) {
    await button(new RegExp(`^${section}`)).click();
    expect(pressSearchKey()).toBe(true);
    await expect.element(page.getByLabelText(field, { exact: true })).toHaveFocus();
  }
  // Learn shows just a notice and has no search field, so the key must be left to the browser.
  await button('Learn').click();
  expect(pressSearchKey()).toBe(false);
});

test('the recent list: arrows lead through it, and its menus do not open projects', async () => {
  // The index runs from 0, giving Third the time 1, Second 2 and First 3; the latest opened comes
  // first in the list.
  for (const [time, name] of ['Third', 'Second', 'First'].entries()) {
    addRecentProject(`/${name}`, name, time + 1);
  }
  const onOpenProject = vi.fn();
  mount(<HomeLayout onOpenProject={onOpenProject} />);
  (option(/^First/).element() as HTMLElement).focus();
  // End reaches Third, the last row, and the ArrowDown after it must stay there and not wrap round
  // to First.
  await userEvent.keyboard('{ArrowUp}{ArrowDown}{End}{ArrowDown}');
  await expect.element(option(/^Third/)).toHaveFocus();
  await expect.element(option(/^Third/)).toHaveAttribute('tabindex', '0');

  await button('More for Third').click();
  await page.getByRole('menuitem', { name: 'Forget this project' }).click();
  await expect.element(option(/^Third/)).not.toBeInTheDocument();
  // Third held the list's tab stop when it was forgotten. Second has to take it over, or Tab could
  // no longer reach the list.
  await expect.element(option(/^Second/)).toHaveAttribute('tabindex', '0');
  expect(onOpenProject).not.toHaveBeenCalled();
  await option(/^Second/).click();
  expect(onOpenProject).toHaveBeenCalledExactlyOnceWith('/Second');
});

test('a long project name gives way to the rest of the window', async () => {
  // Repeating 21 characters 20 times gives a name of 420 characters. Equal scroll and client
  // widths then show that main does not overflow sideways.
  addRecentProject('/long', 'A hat for every head '.repeat(20), 1);
  mount(<HomeLayout />);
  await expect.element(option(/^A hat/)).toBeVisible();
  const main = page.getByRole('main').element();
  expect(main.scrollWidth).toBe(main.clientWidth);
});

test('the new-filter dialog creates what was picked', async () => {
  const onCreate = vi.fn();
  const onUseTemplate = vi.fn();
  const onShowTemplates = vi.fn();
  const templates = listTemplates().filter(isHandAuthored);
  mount(
    <NewFilterDialog
      initial="colour"
      onCreate={onCreate}
      onUseTemplate={onUseTemplate}
      onCancel={vi.fn()}
      onShowTemplates={onShowTemplates}
    />,
  );
  await expect.element(page.getByLabelText('Call it')).toHaveFocus();
  // A name of nothing but spaces does not reach onCreate; the call carries "Untitled filter" and
  // the initial kind.
  await userEvent.keyboard('  {Enter}');
  expect(onCreate).toHaveBeenLastCalledWith('Untitled filter', 'colour');

  (option(/^Change the colours/).element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(option(/^Makeup/)).toHaveFocus();
  await userEvent.keyboard('{ArrowLeft}{ArrowDown}{ArrowDown}');
  await expect.element(option(/^Decide later/)).toHaveFocus();
  // Space picks the focused option, and "Decide later" arrives at onCreate as "blank".
  await userEvent.keyboard(' ');
  await button('Create filter').click();
  expect(onCreate).toHaveBeenLastCalledWith('Untitled filter', 'blank');

  await page.getByRole('radio', { name: 'A template' }).click();
  await expect.element(button('Create filter')).toHaveAttribute('aria-disabled', 'true');
  await button(templates[1]!.name).click();
  await button('Create filter').click();
  expect(onUseTemplate).toHaveBeenCalledExactlyOnceWith(templates[1], undefined);
  // Still the two calls from above: creating from a template goes to onUseTemplate alone.
  expect(onCreate).toHaveBeenCalledTimes(2);

  // The fixtures are left out.
  await button(`All ${templates.length}`).click();
  expect(onShowTemplates).toHaveBeenCalledOnce();
});

test('the gallery hides the fixtures until they are asked for', async () => {
  const searchRef = { current: null };
  const sections = { searchRef, onUseTemplate: vi.fn(), onNewProject: vi.fn() };
  mount(<TemplatesSection templates={catalogue} {...sections} />);
  // Hidden fixtures are missing from the total too, hence 2 of 2. Once shown they make it 3, and
  // "FIXT" finds Fixture whatever the case.
  await expect.element(page.getByText('2 of 2 templates shown.')).toBeInTheDocument();
  await button('Show them anyway').click();
  await page.getByLabelText('Search templates').fill('FIXT');
  await expect.element(page.getByText('1 of 3 templates shown.')).toBeInTheDocument();
  await button('Use Fixture').click();
  expect(sections.onUseTemplate).toHaveBeenCalledWith(catalogue[1]);
});
