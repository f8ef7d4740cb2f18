import type { Page } from '#lib/page/page.ts'

/** A page that a deployment's script draws: markup with marks, and no call that sets them up. */
export default {
  title: 'Своя страница',
  enter(_visit, page) {
    const { body } = new DOMParser().parseFromString(
      `<form class="api" action="gallery/save" send-var="Basket" success="Shop.take">
        <label>Страна <select name="country" data-list-name="fabcountry"></select></label>
        <input name="title" value="Лифт"><button>Отправить</button>
      </form>
      <a class="dz-upload-btn" dz-url="gallery/upload" href="#">Загрузить</a>`,
      'text/html',
    )
    page.append(...body.children)
  },
} satisfies Page
