import { showModal, type ModalOptions } from '@/shell/feedback'
import { phone } from '@/shell/phone'
import { storage } from '@/shell/storage'

const CONFIRMED = 'isPermissionAlert'

async function confirmOnce(note: ModalOptions): Promise<boolean> {
  if (storage.text(CONFIRMED) === 'true') return true
  const confirmed = await showModal(note)
  if (confirmed) storage.set(CONFIRMED, 'true')
  return confirmed
}

/** Tells once what the app does with the user's pictures; true when it may ask for one. */
export const mayChoosePictures = (): Promise<boolean> =>
  confirmOnce({
    title: '照片/相机/摄像头权限申请说明',
    content:
      '便于您使用该功能上传您的照片/图片/视频及用于更换头像、提交表单、回复等场景中读取和写入相册和文件内容',
  })

/** The same for files of any kind, on the phones whose maker asks for it. */
export const mayChooseFiles = async (): Promise<boolean> =>
  !/huawei/i.test(phone.maker) ||
  confirmOnce({
    title: '照片/相机/文件/摄像头权限申请说明',
    content:
      '便于您使用该功能上传您的照片/图片/文件/视频及用于更换头像、提交表单、回复等场景中读取和写入相册和文件内容',
  })
