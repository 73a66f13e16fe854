export { LayersPanel as default } from '../../layers/panel/LayersPanel';
