import { codeTable } from './codes.ts'

/** The sky as weather reports name it. */
export const skies = codeTable({
  clear: { label: 'Ясно', icon: 'fas fa-sun' },
  clouds: { label: 'Облачно', icon: 'fas fa-cloud' },
  rain: { label: 'Дождь', icon: 'fas fa-cloud-showers-heavy' },
  thunderstorm: { label: 'Гроза', icon: 'fas fa-cloud-bolt' },
  mist: { label: 'Легкий туман', icon: 'fas fa-smog' },
  fog: { label: 'Плотный туман', icon: 'fas fa-smog' },
  drizzle: { label: 'Морось', icon: 'fas fa-droplet' },
  snow: { label: 'Снег', icon: 'fas fa-snowflake' },
})
