type Vant = typeof import('vant')

/** Tells the type checker about Vant's components, which the build imports wherever a template uses them. */
type Widgets = { [Name in keyof Vant as Name extends Capitalize<Name> ? `Van${Name}` : never]: Vant[Name] }

declare module 'vue' {
  export interface GlobalComponents extends Widgets {}
}

export {}
