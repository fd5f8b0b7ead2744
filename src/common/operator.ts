export { operator } from '@domain/operator'
