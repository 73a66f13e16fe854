/*
 * Shows the dialog for opening and saving files and resolves with the chosen paths. Folders are
 * read by the host: `enter` asks for a listing, and `showListing` draws it when it arrives. Until
 * then `entered` holds the path asked for. Confirming turns the typed name, the selection or the
 * shown folder into whole paths, and `finish` closes the dialog with them. `showListing` is shared
 * by the module, so listings reach one chooser at a time.
 */
import type { DialogRequest, FolderListing } from '../linkMessages';
import { element, openFrame } from './dialogFrame';
import { onHostMessage, platform, post } from './link';

type FileRequest = Exclude<DialogRequest, { type: 'message' }>;

const separator = platform === 'win32' ? '\\' : '/';
let showListing: ((listing: FolderListing) => void) | null = null;
onHostMessage((message) => {
  if (message.kind === 'listing') showListing?.(message.listing);
});

/** Gives the chosen paths; none when cancelled. */
export function showFileChooser(request: FileRequest): Promise<readonly string[]> {
  return new Promise((resolve) => {
    const { dialog, close } = openFrame();
    const selected = new Set<string>();
    let folder = request.folder;
    /** The folder that is about to be shown. */
    let entered: string | null = null;
    // Set when the button is clicked while a listing is on its way; the listing then repeats the
    // click if it shows the wanted folder.
    let isConfirmed = false;

    const enter = (path: string, create = false) => {
      entered = path;
      post({ kind: 'list', folder: path, create });
    };
    // In `/home`, `a.txt` becomes `/home/a.txt`; in `/`, which already ends with the separator, it
    // becomes `/a.txt`. A name that starts with `/` or a drive such as `C:\` is taken as it is.
    const inFolder = (name: string) => {
      const isWholePath = /^(\/|[a-z]:\\)/i.test(name);
      if (isWholePath) return name;
      return folder.endsWith(separator) ? folder + name : folder + separator + name;
    };
    const finish = (paths: readonly string[]) => {
      // A listing that arrives after the end is dropped, as nothing is left to draw it in.
      showListing = null;
      close();
      resolve(paths);
    };

    const place = element('input', { ariaLabel: 'Folder' });
    // The change event comes on Enter or when the field loses focus. Clicking the button right
    // after typing therefore asks for the folder first and confirms second.
    place.addEventListener('change', () => enter(place.value));
    const list = element('ul');
    const name = element('input', { ariaLabel: 'File name', value: request.name });
    const confirm = element('button', { textContent: request.button });
    const update = () => {
      // Choosing a folder needs no selection, since the shown folder is itself the answer.
      confirm.disabled =
        request.type === 'save'
          ? name.value.trim() === ''
          : !request.directories && selected.size === 0;
    };
    name.addEventListener('input', update);
    name.addEventListener('keydown', ({ key }) => {
      // `click` does nothing on a disabled button, so Enter can't confirm an empty file name.
      // `newFolder` is declared further down but exists by the time a key is pressed.
      if (key === 'Enter') (request.directories ? newFolder : confirm).click();
    });
    confirm.addEventListener('click', () => {
      // A folder is typed and confirmed with one click: the one before must not be taken for it.
      if (entered !== null) isConfirmed = true;
      else if (request.type === 'save') finish([inFolder(name.value.trim())]);
      else finish(request.directories ? [folder] : [...selected].map(inFolder));
    });

    const choose = (file: string, button: HTMLButtonElement) => {
      // Choosing it again opens it, as a double click does everywhere.
      if (request.type === 'open' && !request.several && selected.has(file)) {
        confirm.click();
        return;
      }
      // When saving, a click only copies the file's name into the field; `selected` stays empty
      // and the row isn't shown as pressed.
      if (request.type === 'save') name.value = file;
      else if (request.several && selected.has(file)) selected.delete(file);
      else {
        if (!request.several) selected.clear();
        selected.add(file);
      }
      // With a single choice the other rows are released; with several, each keeps its state.
      for (const other of list.querySelectorAll('button')) {
        if (!request.several) other.ariaPressed = 'false';
      }
      button.ariaPressed = `${selected.has(file)}`;
      update();
    };
    // The ending must follow a dot: with `jpg`, `Photo.JPG` is offered and `myjpg` isn't. Files
    // aren't offered at all when a folder is to be chosen.
    const isOffered = (file: string) =>
      !request.directories &&
      (request.extensions.length === 0 ||
        request.extensions.some((ending) => file.toLowerCase().endsWith(`.${ending}`)));

    showListing = (listing) => {
      // The folder that the host names counts, not the one asked for, as later names are joined to
      // it.
      folder = listing.folder;
      place.value = folder;
      // The selection holds bare names, which would mean other files in another folder.
      selected.clear();
      const up = element('button', { textContent: '..', onclick: () => enter(listing.parent) });
      const rows = listing.entries
        .filter((entry) => entry.isFolder || isOffered(entry.name))
        .map((entry) => {
          const button = element('button', {
            textContent: entry.isFolder ? entry.name + separator : entry.name,
          });
          button.addEventListener('click', () =>
            entry.isFolder ? enter(inFolder(entry.name)) : choose(entry.name, button),
          );
          return element('li', {}, button);
        });
      list.replaceChildren(element('li', {}, up), ...rows);
      update();
      // Another one is shown where the wanted one can't be: that is for the author to see first.
      const isWanted = isConfirmed && entered?.replace(/(?<=.)[\\/]+$/, '') === folder;
      // Both are cleared before the click below, or `confirm` would take it for one that has to
      // wait for a listing.
      entered = null;
      isConfirmed = false;
      // The comparison ignores separators at the end: `/home/` counts as `/home`. A lone `/` stays
      // whole, because something must stand before the part that is cut.
      if (isWanted) confirm.click();
    };

    const newFolder = element('button', { textContent: 'New folder' });
    newFolder.addEventListener('click', () => {
      const fresh = name.value.trim();
      // Creating the folder and entering it is one request, so its listing is drawn like any
      // other.
      if (fresh) enter(inFolder(fresh), true);
      name.value = '';
    });
    name.placeholder = request.directories ? 'Name of a new folder' : 'File name';
    const cancel = element('button', { textContent: 'Cancel', onclick: () => finish([]) });
    const needsName = request.type === 'save' || request.directories;
    dialog.setAttribute('aria-label', request.title);
    dialog.append(
      element('h1', { textContent: request.title }),
      place,
      list,
      ...(needsName ? [name] : []),
      element('footer', {}, ...(request.directories ? [newFolder] : []), cancel, confirm),
    );
    // Escape fires this event. By default it would close only the dialog, leaving the host element
    // in the page and the promise open.
    dialog.addEventListener('cancel', (event) => {
      event.preventDefault();
      finish([]);
    });
    update();
    // From here until the first listing `entered` is set, so an early click on the button waits
    // for it.
    enter(folder);
    if (request.type === 'save') {
      name.focus();
      // Selects the name without its ending, ready to be typed over: the first 6 characters of
      // `report.pdf`. For `.env` (dot at 0) and `notes` (no dot, -1) the whole name is selected.
      const ending = request.name.lastIndexOf('.');
      name.setSelectionRange(0, ending > 0 ? ending : request.name.length);
    }
  });
}
