import type { ListButton, ListFace } from '#lib/grid/screen.ts'
import type { Row } from '#lib/server/request.ts'
import type { Signal } from '#lib/signal.ts'
import type { Visit } from '#lib/visit.ts'

/** A client's connection with the registry, as the screens see it. */
export interface Connection {
  isConnected(): boolean
  changed: Signal<void>
}

interface RegistryButton<R extends Row> extends ListButton<R> {
  needsConnection?: boolean
}

/** For `list.within`: a toolbar that offers the buttons which need the registry only while it is connected. */
export const registryButtons = <R extends Row>(
  connection: Connection,
  buttons: () => RegistryButton<R>[],
) => ({
  buttons: () =>
    buttons().flatMap((button): ListButton<R>[] => {
      if (!button.needsConnection) return [button]
      return connection.isConnected() ? [{ ...button, className: 'fgisSuccOn' }] : []
    }),
  started: (list: ListFace<R>, visit: Visit) => connection.changed.on(list.drawTools, visit),
})

export const sendButton = <R extends Row>(action: (list: ListFace<R>) => unknown): RegistryButton<R> => ({
  name: 'Отправить',
  label: 'Отправить',
  icon: 'fas fa-paper-plane',
  look: 'primary',
  place: 'right',
  needsConnection: true,
  action,
})

export const removeButton = <R extends Row>(action: (list: ListFace<R>) => unknown): RegistryButton<R> => ({
  ...sendButton(action),
  name: 'Удалить',
  label: 'Удалить',
  icon: 'fas fa-trash-can',
  look: 'danger',
})
