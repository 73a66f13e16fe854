export { BeautyPanel, BeautyPanel as default } from '../../face/beauty/panel/BeautyPanel';
