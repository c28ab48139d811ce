-- Painting on the photo. Whatever is painted between two `Painter_PaintEnd` is one stroke, and is undone as one.

local studio = require("studio.studio")

local painting = {}

local function finish() studio.editor:Painter_PaintEnd() end
local function painted()
    return studio.editor:GetFinalRenderTextureToTexture(studio.editor:Painter_GetFinalRenderTexture())
end
-- The same without the margins that a wider or taller screen has.
local function paintedRoom()
    local width = math.min(math.floor(640 * studio.scale), studio.size.x)
    local height = math.min(math.floor(1136 * studio.scale), studio.size.y)
    local left, bottom = math.floor((studio.size.x - width) / 2), math.floor((studio.size.y - height) / 2)
    local room = Texture2D.New(width, height)
    studio.editor:setActiveRenderTexture(studio.editor:Painter_GetFinalRenderTexture())
    room:ReadPixels(Rect.New(left, bottom, width, height), 0, 0)
    studio.editor:setActiveRenderTexture(nil)
    room:Apply()
    return room
end

-- A white pen, with a glow beneath it that grows from many faint stamps.
local pen = { name = "Pen", hint = "Draw on the photo", lift = finish }
function pen.move(from, to)
    local core, glow = studio.picture("pen"), studio.picture("glow")
    studio.editor:PaintLine_MainRecordLayer(core, glow, studio.scale, 0.04, from, to)
end
function pen.press(at) pen.move(at, at) end

local stamps = { name = "Stamps", hint = "Tap or drag to scatter stars and hearts", lift = finish, count = 0 }
function stamps.press(at)
    stamps.count, stamps.last = stamps.count + 1, at
    local brush = studio.picture(stamps.count % 2 == 0 and "heart" or "star")
    studio.editor:PaintPoint_RecordLayer(brush, at, studio.scale, 1, math.sin(stamps.count) / 2)
end
function stamps.move(_, to)
    if Vector2.Distance(stamps.last, to) >= 70 * studio.scale then stamps.press(to) end
end

-- The words follow the finger as a text of the screen, and are painted where it lets go of them.
local words = { name = "Text", hint = "Put the words in their place" }
function words.move(_, to)
    studio.screen:Find("words").anchoredPosition = (to - studio.size / 2) / studio.scale
end
function words.press(at)
    studio.screen:Find("words").sceneObject:SetActive(true)
    words.move(at, at)
end
function words.lift()
    local text = studio.screen:Find("words").sceneObject
    studio.editor:PaintText_RecordLayer(text, studio.main.uiCamera)
    text:SetActive(false)
    finish()
end

local eraser = { name = "Eraser", hint = "Rub the paint away", lift = finish }
function eraser.move(from, to)
    studio.editor:Painter_ClearRecordLayer(studio.picture("eraser"), from, to, studio.scale)
end
function eraser.press(at) eraser.move(at, at) end

painting.buttons = {
    pen, stamps, words, eraser,
    { name = "Undo", click = function() studio.editor:Painter_Undo() end },
    { name = "Redo", click = function() studio.editor:Painter_Redo() end },
    { name = "Avatar", click = function() require("studio.avatar").crop(paintedRoom) end },
    { name = "Magic", click = function() studio.use(require("studio.magic"), painted()) end },
    { name = "Back", click = function()
        studio.editor:DeinitializePainterMgr()
        studio.close()
    end },
}

--- Without a photo it goes on where it was left.
function painting.start(photo)
    studio.editor:InitializePainterMgr(studio.size.x, studio.size.y, 10)
    if photo then studio.editor:Painter_SetBgTex2D(photo) end
    return studio.editor:Painter_GetFinalRenderTexture()
end

return painting
