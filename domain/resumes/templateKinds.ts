/** What users choose a template for: its text, its design or its school theme. Stored as `ifStyle`. */
export const templateKinds = { content: 0, design: 1, university: 2 } as const

/** The kind of template that a resume uses. Stored as `tmplCateg`. */
export const templateCategories = { general: 0, university: 1 } as const
