/**
 * Declares modules without types of their own, so that imports compile.
 */
declare module '*.css'
declare module 'virtual:uno.css'
declare module 'virtual:page-paths' {
  const paths: string[]
  export default paths
}
