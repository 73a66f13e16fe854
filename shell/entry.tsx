/*
 * Mounts RootView in the page's root element under React's strict mode, and throws if that element
 * is missing.
 */
import '../ui/theme/theme.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { RootView } from './app/RootView';

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root element.');
createRoot(root).render(
  <StrictMode>
    <RootView />
  </StrictMode>,
);
