-- The magic photo: it flows along the strokes that are drawn on it, and stands still between pins.

local studio = require("studio.studio")

local magic = {}

local function finish() studio.editor:Magic_PaintEnd() end
local function showMarks(shown)
    magic.marksShown = shown
    studio.editor:Magic_isShowTravelAndProtectLayer(shown)
end

local flow = { name = "Flow", hint = "Draw the way that the photo shall flow", lift = finish }
function flow.move(from, to) studio.editor:Magic_PaintTravel(from, to, math.floor(20 * studio.scale)) end

local pin = { name = "Pin", hint = "Put pins around what shall stand still", lift = finish }
function pin.press(at) studio.editor:Magic_PaintProtect(at) end

local eraser = { name = "Eraser", hint = "Rub strokes and pins away", lift = finish }
function eraser.press(at) studio.editor:Magic_Clear(at, 30 * studio.scale) end
function eraser.move(_, to) eraser.press(to) end

magic.buttons = {
    flow, pin, eraser,
    { name = "Marks", click = function() showMarks(not magic.marksShown) end },
    { name = "Speed", click = function()
        local speed = studio.editor:Magic_GetCurFlowSpeed()
        studio.editor:Magic_SetTravelSpeed(speed < 0.8 and speed + 0.3 or 0.3)
        finish()
    end },
    { name = "Undo", click = function() studio.editor:Magic_Undo() end },
    { name = "Redo", click = function() studio.editor:Magic_Redo() end },
    { name = "Back", click = function()
        studio.editor:DeinitializeMagicMgr()
        studio.use(require("studio.painting"))
    end },
}

function magic.start(photo)
    studio.editor:InitializeMagicMgr(photo.width, photo.height, 10)
    studio.editor:Magic_SetBgTex2D(photo)
    showMarks(true)
    return studio.editor:Magic_GetFinalPaintRTByTime(0)
end

return magic
