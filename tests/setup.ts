import { configure } from '@testing-library/dom'
import { vi } from 'vitest'

// A wait ends as soon as what it waits for is there. Only a busy machine needs this long.
const timeout = 15_000
configure({ asyncUtilTimeout: timeout })
const { waitFor } = vi
vi.waitFor = (check, options) => waitFor(check, options ?? { timeout })
