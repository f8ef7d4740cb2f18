/*
 * Connects the records of both desks to their request paths and gives each desk its starting
 * settings. Served addresses and dispatch offices get add and edit paths that accept an address as
 * text, while lifts and intercoms are added several rows at a time. The contract paths work on the
 * same lift records as the lift desk.
 */
import { defineModule, listEndpoint, today } from '#server/authoring.ts'
import { staffAs } from '../../staff/samples.ts'
import { bindings, bindLifts, pickedLifts } from './bindings.ts'
import { equipment, shareHelper, suspensions } from './equipment.ts'
import { clearRegister, register, registerList } from './history.ts'
import { offices } from './houses.ts'
import { intercomAddresses, intercoms } from './intercoms.ts'
import { liftAddresses, servedLifts } from './lifts.ts'
import { bulkAdd, savedWithAddress } from './saving.ts'

const deskSettings = (readers: number[]) => ({
  smtpServer: -1,
  sendAllReportTo: readers,
  dispatcher_robotTG: 0,
  dispatcher_TG_group: '',
  TG_sendRqAfterAdd: 0,
  mechStart: '08:00',
  mechEnd: '17:00',
  TG_dayOff_prm: 1,
})

/**
 * The starting values of a lift come from a function that bulkAdd calls for each new row. So since
 * gets the day of the adding, not the day on which the server started.
 */
export default defineModule({
  entities: [register, bindings, equipment, suspensions],
  everybodyMay: ['maintenance/share_helper'],
  settings: {
    maintenance: {
      values: { ...deskSettings(staffAs('siteChief')), dispatcher_robotVI: -1, sendReportToDeps: [] },
    },
    intercom: { values: deskSettings(staffAs('intercomHead')) },
  },
  handlers: {
    ...savedWithAddress(liftAddresses, 'address'),
    ...savedWithAddress(intercomAddresses, 'address'),
    ...savedWithAddress(offices.maintenance, 'full_address'),
    ...savedWithAddress(offices.intercom, 'full_address'),
    'maintenance/elevators/add': bulkAdd(
      servedLifts,
      liftAddresses,
      ['front_l', 'regnum', 'nfactory'],
      () => ({
        actual: 1,
        since: today(),
      }),
    ),
    'intercom/intercom/add': bulkAdd(intercoms, intercomAddresses, ['flatStart', 'flatEnd', 'tp']),
    'maintenance/share_helper': shareHelper,
    'maintenance/history/list': registerList,
    'maintenance/history/clear': clearRegister,
    'maintenance/contracts/list': listEndpoint(servedLifts),
    'maintenance/contracts/getList': pickedLifts,
    'maintenance/contracts/edit': bindLifts,
  },
})
