import { bareGrid } from './grid-bare.ts'

/**
 * The journal's fields. Those with a plus are in a column group that has to be opened; those with a minus are hidden.
 */
const columns = [
  '-id status etp',
  '+city +citydist address_txt front',
  'idnum',
  '+prnum +pdate -files +sip_txt +sip2_txt +trainee_txt +expr_txt tp -gost tdate +has_act +w_print +has_prot',
  '-mtn',
  'scid_txt prorab_txt +branch',
  'ltp_txt factory_txt +maindrive +gp +speed +stops +ystart',
  'owner_txt +uowner_txt',
  '-rcid_txt -contract_txt -reqdat -dopn -dop1 -dop2 -dop3 comment',
]

export default bareGrid(
  'laboratory/requests/protocols/list',
  columns.map((group) => ({
    children: group.split(' ').map((name) => ({
      field: name.replace(/^[+-]/, ''),
      hide: name.startsWith('-'),
      columnGroupShow: name.startsWith('+') ? 'open' : undefined,
    })),
  })),
  [{ colId: 'tdate', sort: 'asc' }],
)
