export const dynamic = 'force-dynamic'

export default function Page() {
  return (
    <header className="qvr-header">
      <div className="qvr-header-actions">
        <a href="/access">Настройка доступа</a>
      </div>
    </header>
  )
}
