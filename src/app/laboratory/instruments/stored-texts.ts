import { isRecord, type Values } from '#lib/form/values.ts'
import { parsed } from '#lib/server/request.ts'

export interface PlanEntry {
  /** The action, and the description of its work. */
  plane: string
  fact: string
  /** The period. */
  days: number
}

/** Keys are whole numbers from 1: in the log 0 stands for work outside the plan. */
export type Plan = Record<string, PlanEntry>

type Stored = string | null | undefined

function read(text: Stored): unknown {
  const value = text?.trim() ? parsed(text) : null
  return value === null ? [] : value
}

/** The records of a JSON list; undefined when the text is something else. */
export function readList(text: Stored): Values[] | undefined {
  const list = read(text)
  return Array.isArray(list) && list.every(isRecord) ? list : undefined
}

/** Undefined when the text is no plan. */
export function readPlan(text: Stored): Plan | undefined {
  const map = read(text)
  if (!isRecord(map)) return undefined
  const plan: Plan = {}
  for (const [key, entry] of Object.entries(map)) {
    if (!isRecord(entry) || !/^[1-9]\d*$/.test(key)) return undefined
    plan[key] = {
      ...entry,
      plane: String(entry.plane ?? ''),
      fact: String(entry.fact ?? ''),
      days: Number(entry.days) || 0,
    }
  }
  return plan
}
