import { createRoot } from 'react-dom/client'
import '@marlox/ui/styles.css'

createRoot(document.getElementById('root')!).render(<h1>Калькулятор тёплого пола</h1>)
