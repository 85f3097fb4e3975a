import { showModal } from '@/shell/feedback'
import { storage } from '@/shell/storage'

const CONFIRMED = 'isPermissionAlert'

/** Tells once what the app does with the user's pictures; true when it may ask for one. */
export async function mayChoosePictures(): Promise<boolean> {
  if (storage.text(CONFIRMED) === 'true') return true
  const confirmed = await showModal({
    title: '照片/相机/摄像头权限申请说明',
    content:
      '便于您使用该功能上传您的照片/图片/视频及用于更换头像、提交表单、回复等场景中读取和写入相册和文件内容',
  })
  if (confirmed) storage.set(CONFIRMED, 'true')
  return confirmed
}
