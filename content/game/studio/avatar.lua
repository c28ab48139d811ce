-- An avatar is cut out of the photo on the framework's crop screen. That saves it, and queues it in `uploadingPhoto`,
-- from where a game with a server would send it.

local studio = require("studio.studio")

local avatar = {}

local function close()
    SceneObject.Destroy(avatar.screen)
    avatar.screen = nil
end

studio.main:addEventListener("OnUploadIconEvent", function(event)
    if not avatar.screen then return end
    close()
    local icon = Texture2D.New(1, 1)
    icon:LoadImage(DorvoIO.readFileByte(event.data))
    studio.get("avatar/icon", "RawImage").texture = icon
    studio.screen:Find("avatar").sceneObject:SetActive(true)
end, "avatar")

--- The picture is destroyed with the crop screen.
function avatar.crop(picture)
    avatar.screen = SceneObject.Instantiate(Resources.Load("gui/photo/tailor", "SceneObject"), studio.screen)
    studio.main._OriginalTexture = picture
    local cropper = avatar.screen:GetComponent("tailor")
    cropper:Init(nil)
    cropper.btn2:addEventListener("onClickEvent", close)
end

return avatar
