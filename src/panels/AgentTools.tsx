export { AgentTools as default } from '../../ai/agent/AgentTools';
