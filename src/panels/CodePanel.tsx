export { CodePanel as default } from '../../scripting/code/CodePanel';
