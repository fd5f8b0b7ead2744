import { afterEach } from 'vitest'
import { closeApp } from './kit'

afterEach(closeApp)
