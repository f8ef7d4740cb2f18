/*
 * Checks which header fields count as missing and in what order their captions come.
 */
import { expect, test } from '@playwright/test'
import { struct } from '../record.ts'
import { missingFields } from './required-fields.ts'

test('0 is a missing value, also of the temperature; the laboratory may waive any field but the number', () => {
  // Text such as the factory's name becomes NaN, not 0, and so counts as filled.
  const record = { ...struct, idnum: '', temp: 0, hum: '0', gp: 400, factory: 'Завод' }
  const asked = ['temp', 'hum', 'gp', 'speed', 'factory']
  const mayStayEmpty = (name: string) => !asked.includes(name)
  expect(missingFields(record, mayStayEmpty)).toEqual(['Рег/Зав №', 'Влажность', 'Температура', 'Скорость'])
})
