/** What can be done with a project that is listed by its file. */
export interface ProjectActions {
  readonly onOpen: (path: string) => void;
  readonly onReveal: (path: string) => void;
  readonly onForget: (path: string) => void;
}
