export { MissingEditor as ColourGradeInspector } from './MissingEditor';
