/** The filter over a list of choices. The chosen ones are shown below the heading; a click on them opens the list. */
export const choiceFilter = {
  filter: 'setFilter',
  floatingFilterComponent: 'setFloatingFilter',
  suppressFloatingFilterButton: true,
  suppressHeaderFilterButton: true,
}
