export interface PersonalName {
  fname?: string
  name?: string
  oname?: string
}

const initial = (name?: string) => (name ? `${name[0]}.` : '')

/** The surname with initials. */
export function formatName(person?: PersonalName | null): string {
  if (!person) return ''
  return [person.fname, initial(person.name), initial(person.oname)].filter(Boolean).join(' ')
}

/** Replaces `{{ key }}` by the key's value, and by nothing where the value is missing, empty, 0 or false. */
export function fillTemplate(template: string, data: Record<string, unknown>): string {
  return template.replace(/{{\s*([^{}]*?)\s*}}/g, (_, key: string) => String(data[key] || ''))
}
