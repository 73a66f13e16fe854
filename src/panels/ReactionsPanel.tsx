export { ReactionsPanel as default } from '../../scripting/reactions/views/ReactionsPanel';
