import { Button } from '@marlox/ui'
import { ImagePlus } from 'lucide-react'
import { useRef, useState } from 'react'
import { translate } from '../../language/translate.ts'
import styles from './buffer.module.css'

/** A picture pasted or picked for the part buffer. It is only shown, and never stored. */
export interface BufferImage {
  id: string
  name: string
  url: string
}

export function imagesAmong(files: FileList | null): File[] {
  return [...(files ?? [])].filter(file => file.type.startsWith('image/'))
}

export function ImageImportButton({ busy, onImport }: { busy: boolean; onImport: (files: File[]) => void }) {
  const picker = useRef<HTMLInputElement>(null)
  return (
    <>
      <Button variant="link" disabled={busy} onClick={() => picker.current!.click()}>
        <ImagePlus size={15} aria-hidden /> {translate('Загрузите изображение')}
      </Button>
      <input
        ref={picker}
        hidden
        type="file"
        multiple
        accept="image/*"
        aria-label={translate('Файлы изображений деталей')}
        onChange={({ target }) => {
          const images = imagesAmong(target.files)
          if (images.length > 0) onImport(images)
          target.value = ''
        }}
      />
    </>
  )
}

export function Thumbnails({ images, onRemove }: { images: BufferImage[]; onRemove: (id: string) => void }) {
  const [selectedId, setSelectedId] = useState<string>()
  if (images.length === 0) return null
  return (
    <div className={styles.thumbnails}>
      {images.map(({ id, name, url }, index) => (
        <button
          key={id}
          type="button"
          aria-label={`${translate('Изображение')} ${index + 1}: ${name}`}
          aria-pressed={id === selectedId}
          title={translate('Выберите изображение и нажмите Delete, чтобы удалить его.')}
          onClick={() => setSelectedId(id)}
          onKeyDown={event => event.key === 'Delete' && onRemove(id)}
        >
          <img src={url} alt="" />
        </button>
      ))}
    </div>
  )
}
