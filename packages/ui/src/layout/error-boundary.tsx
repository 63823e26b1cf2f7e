import { Component, type ReactNode } from 'react'
import { Button } from '../buttons/button.tsx'
import { EmptyState } from './empty-state.tsx'

interface ErrorBoundaryProps {
  children: ReactNode
  /** For a page that speaks other languages than the suite's own. */
  fallback?: ReactNode
}

/** Around a whole page: without it an error in drawing would leave the window white. React asks for a class here. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override render() {
    const { children, fallback = <PageFailure /> } = this.props
    return this.state.failed ? fallback : children
  }
}

interface PageFailureProps {
  text?: string
  reload?: string
}

/** Made of as little as can be, so that what broke the page does not break this. */
export function PageFailure({
  text = 'Страница остановилась из-за ошибки. Сохранённые данные не пострадали.',
  reload = 'Перезагрузить страницу',
}: PageFailureProps) {
  return (
    <main role="alert" className="ui-page ui-page-failure">
      <EmptyState title={text}>
        <Button variant="primary" onClick={() => location.reload()}>
          {reload}
        </Button>
      </EmptyState>
    </main>
  )
}
