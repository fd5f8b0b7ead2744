import type { Route } from '@/platform/routes'

export default [
] satisfies Route[]
