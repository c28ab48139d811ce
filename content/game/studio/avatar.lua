-- An avatar is cut out of the photo on the framework's crop screen. That saves it, and queues it in `uploadingPhoto`,
-- which sends it to the server.

local studio = require("studio.studio")

local avatar = {}

-- A game has a server for its players' pictures. The sample has only the one that its patches come from, and with
-- loose scripts not even that.
local function address()
    local remote = DorvoCore.httpVersion
    local host = remote:getCDN(0)
    return host ~= "" and (remote.open_https == "1" and "https://" or "http://") .. host .. "/upload"
end

local function upload()
    local url = address()
    if not url then return studio.say("There is no server to take it: ./run starts one") end
    studio.say("Uploading…")
    uploadingPhoto._url, uploadingPhoto.iconNmae = url, "avatar.jpg"
    uploadingPhoto.delEnabled = false -- it stays in the queue, for another try
    uploadingPhoto.iconUpload(0)
end

local function tellResult(name, wordsFor)
    studio.main:addEventListener(name, function(event)
        if studio.screen then studio.say(wordsFor(event.data)) end
    end, "avatar")
end
-- Any answer counts as a success, a hotel's login page too. Our server's is the name that it has given the file.
tellResult("uploadIconServerSucceedEvent", function(answer)
    return answer:find("^%w+%.jpg$") and "Uploaded as " .. answer or "Not uploaded: someone else has answered"
end)
tellResult("uploadIconServerErrorEvent", function(reason) return "Not uploaded: " .. reason end)

local function close()
    SceneObject.Destroy(avatar.screen)
    avatar.screen = nil
end

local function show(file)
    local icon, frame = Texture2D.New(1, 1), studio.screen:Find("avatar").sceneObject
    icon:LoadImage(DorvoIO.readFileByte(file))
    studio.get("avatar/icon", "RawImage").texture = icon
    if frame.activeSelf then return end
    frame:SetActive(true)
    studio.get("avatar/Upload", "Button").onClick:AddListener(upload)
end

studio.main:addEventListener("OnUploadIconEvent", function(event)
    if not avatar.screen then return end
    close()
    while uploadingPhoto.getCount() > 1 do uploadingPhoto.removePhoto(0) end -- the avatars before it
    show(event.data)
end, "avatar")

--- `takePicture` makes the picture, which is destroyed with the crop screen.
function avatar.crop(takePicture)
    if avatar.screen then return end -- Return presses the button again, though it's covered
    avatar.screen = require("assets").copy("gui/photo/tailor", studio.screen).sceneObject
    studio.main._OriginalTexture = takePicture()
    local cropper = avatar.screen:GetComponent("tailor")
    cropper:Init(nil)
    cropper.res.rectTransform.anchoredPosition = Vector2(0, -160) -- from her hat down: the middle would cut her face
    cropper.btn2:addEventListener("onClickEvent", close)
end

return avatar
