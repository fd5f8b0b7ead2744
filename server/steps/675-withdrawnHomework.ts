import type { Step } from '.'

/** Nobody reads the homework of those whose fee went back. */
export const change: Step = ({ workspaces }) => workspaces.withdrawHomework()
