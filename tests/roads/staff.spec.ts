/*
 * Follows a new employee in two browser pages at once: `page` belongs to the one who hires him and
 * `his` to the employee himself. The steps form a chain: the first returns the password he signs
 * in with, and a later one the instrument that his protocol must offer. Neither page is reset
 * between steps, so each step also relies on where the earlier ones left both pages. The task at
 * the end passes from one page to the other and back.
 */
import type { Page } from '@playwright/test'
import { menuItem } from '../customers/steps.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, question, row } from '../locators.ts'
import { line, route, sample, settled } from '../protocols/page-helpers.ts'
import { createProtocol, goTo, makeDraft, roadTime, search } from './steps.ts'

const name = 'Щукин Пётр'
const task = 'Проверить люксметр'

const status = (page: Page) => page.locator('.status-badge').first()

test('a new employee gets rights, an instrument and a task', async ({ page, secondPage: his }) => {
  test.setTimeout(roadTime)
  const input = (name: string) => page.locator(`[name="${name}"]`)
  // A right is a checkbox whose `name` is the path it opens; the search stays inside `#AccessList`
  // so that fields of the same name elsewhere don't match.
  const right = (path: string) => page.locator(`#AccessList [name="${path}"]`)

  const password = await test.step('a new employee', async () => {
    await signIn(page)
    await goTo(page, 'Компания', 'Сотрудники')
    await page.getByTitle('Добавить пользователя').click()
    await choose(input('fullname'), name, name)
    await input('funct').fill('Инженер')
    await choose(page.getByRole('combobox', { name: 'Отдел' }), 'Испытательная лаборатория')
    await expect(input('login')).toHaveValue('pshchukin')
    // The test chooses no password but takes the one the form holds. It has to be read before the
    // form is sent, since at least the login is emptied afterwards, which is also the sign that
    // the addition went through.
    const password = await input('pwd').inputValue()
    await button(page, 'Добавить').click()
    await expect(input('login')).toHaveValue('')
    await goTo(page, 'Компания', 'Сотрудники')
    await search(page, 'pshchukin')
    await cell(page, 'pshchukin', 'fiovsfunct').click()
    await expect(page.locator('.header-title')).toContainText(name)
    return password
  })

  await test.step('his rights', async () => {
    await page.getByRole('link', { name: 'Настройка прав' }).click()
    await expect(page.locator('#username')).toHaveText(`Сотрудник: ${name}`)
    await right('maintenance/complaints/list').check()
    await right('customers/list').uncheck()
    // With no spinner left among the rights, the changes are taken as stored; he must not sign in
    // before that, or he could get the old rights.
    await expect(page.locator('.rights .fa-spinner')).toHaveCount(0)
  })

  await test.step('he signs in and sees only what was granted', async () => {
    await his.goto('/')
    await his.getByRole('textbox', { name: 'Логин' }).fill('pshchukin')
    await his.getByLabel('Пароль', { exact: true }).fill(password)
    await button(his, 'Войти').click()
    await expect(his.locator('.sidebar-top .user-name')).toHaveText(name)
    // Names in folded sections are left out by `:visible`, and entries marked `nonUAccess` by
    // `:not`. A locator is looked up anew at each use, so this one serves for both sections below.
    const entries = his.locator('.nav-sidebar .children > :not(.nonUAccess) .menu-name:visible')
    await goTo(his, 'Обслуживание', 'Жалобы')
    await expect(row(his, 0)).toContainText(/\d/)
    await expect(entries).toHaveText(['Жалобы'])
    await goTo(his, 'Компания', 'Мои задачи')
    // Other entries of the section don't matter here. The filter leaves two candidates, and the
    // exact list shows that the one whose right was unchecked is gone.
    await expect(entries.filter({ hasText: /Контрагенты|Мои задачи/ })).toHaveText(['Мои задачи'])
  })

  const instrument = await test.step('he is handed an instrument', async () => {
    await page
      .locator('.header')
      .getByRole('link', { name: /^Щукин/ })
      .click()
    await button(page, 'Действия').click()
    await menuItem(page, 'Выдать средства измерения').click()
    await choose(dialog(page).getByRole('combobox'), /./)
    // `/./` accepts whatever instrument is offered, so its name is read back before the dialog
    // closes, for the protocol to be compared with.
    const chosen = await dialog(page).getByRole('combobox').inputValue()
    await button(dialog(page), 'Выдать').click()
    await expect(page.locator('#DashMeasVerCount')).toHaveText('(1)')
    return chosen
  })

  await test.step('a protocol with him as tester offers it', async () => {
    await goTo(page, 'Лаборатория', 'Задания')
    await search(page, 'Днепропетровская д 61 Соколов')
    await createProtocol(page.locator(`.ag-row [href="#${route(sample.none)}"]`))
    await line(page, 'sip_txt').click()
    await choose(dialog(page).getByRole('combobox'), 'Щукин', 'Щукин')
    await button(dialog(page), 'Сохранить').click()
    await expect(line(page, 'sip_txt')).toContainText('Щукин')
    await makeDraft(page)
    await settled(page)
    // Given an array, the assertion looks for an item with this text among several; a plain string
    // would require the locator to match just one item.
    await expect(page.locator('#UseListSI li')).toContainText([instrument])
    await expect(page.locator('[name=pribors]')).toHaveCount(1)
  })

  await test.step('a task is given', async () => {
    await goTo(page, 'Компания', 'Мои задачи')
    await page.getByTitle('Добавить задачу').click()
    await input('title').fill(task)
    await choose(dialog(page).getByRole('combobox', { name: /^Исполнитель/ }), name, 'Щукин')
    await button(dialog(page), 'Добавить').click()
    await expect(row(page, task)).toContainText('Щукин')
    // Nothing is clicked or reloaded in his page here, so the badge has to change by itself.
    await expect(his.locator('.nav-sidebar .badge_my_tasks')).toHaveText('1')
  })

  await test.step('handed in', async () => {
    // His page still shows the tasks opened when he first signed in, so the list is refreshed
    // before the new row is looked for.
    await button(his, 'Обновить данные').click()
    await row(his, task).click()
    // The order matters: the task is taken on before it can be reported as done, and each action
    // asks for a confirmation.
    for (const action of ['Взять в работу', 'Задача выполнена']) {
      await button(his, action).click()
      await button(question(his), 'Да').click()
    }
    await expect(status(his)).toHaveText('На проверке')
    // Checked after the status has changed: a count of zero would pass at once on a page that is
    // still being redrawn.
    await expect(button(his, 'Принять')).toHaveCount(0)
  })

  await test.step('and accepted by its author', async () => {
    await row(page, task).click()
    await expect(status(page)).toHaveText('На проверке')
    await button(page, 'Принять').click()
    await button(question(page), 'Да').click()
    await expect(status(page)).toHaveText('Выполнено')
    await his.reload()
    await expect(status(his)).toHaveText('Выполнено')
  })
})
