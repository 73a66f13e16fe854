export { AiChatPanel as default } from '../../ai/chat/panel/AiChatPanel';
