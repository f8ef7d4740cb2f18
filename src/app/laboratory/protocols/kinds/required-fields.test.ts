import { expect, test } from '@playwright/test'
import { struct } from '../record.ts'
import { missingFields } from './required-fields.ts'

test('0 °C is a temperature; the laboratory may waive any field but the number', () => {
  const record = { ...struct, idnum: '', temp: 0, hum: '0', gp: 400 }
  const asked = ['temp', 'hum', 'gp', 'speed']
  const mayStayEmpty = (name: string) => !asked.includes(name)
  expect(missingFields(record, mayStayEmpty)).toEqual(['Рег/Зав №', 'Влажность', 'Скорость'])
  expect(missingFields({ ...record, temp: null }, mayStayEmpty)).toContain('Температура')
})
