import { startAtAddress } from '@/platform/address'
import { startApp } from './start'
import './style.css'
import 'virtual:uno.css'

startApp(startAtAddress)
// Phones have their own Chinese fonts. Where none is installed, these follow once the first page stands.
setTimeout(() => import('./fonts'), 1000)
