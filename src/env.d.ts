declare module '*.css'
declare module 'virtual:uno.css'
