/** The filter over a list of choices; what it has chosen stands below the heading and opens the list. */
export const choiceFilter = {
  filter: 'setFilter',
  floatingFilterComponent: 'setFloatingFilter',
  suppressFloatingFilterButton: true,
  suppressHeaderFilterButton: true,
}
