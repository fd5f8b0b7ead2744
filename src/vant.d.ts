type Vant = typeof import('vant')

/** Vant's widgets are imported where a view names them; this tells the type checker of them. */
type Widgets = { [Name in keyof Vant as Name extends Capitalize<Name> ? `Van${Name}` : never]: Vant[Name] }

declare module 'vue' {
  export interface GlobalComponents extends Widgets {}
}

export {}
