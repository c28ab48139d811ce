-- A value from 0 to 1 for each corner, clockwise from the top. The web behind the chart is a radar too, with all at 1.

local outfits = {
    { 0.9, 0.55, 0.7, 0.35, 0.6 },
    { 0.4, 0.95, 0.45, 0.8, 0.75 },
    { 0.65, 0.3, 0.9, 0.85, 0.4 },
}

return function(page)
    local chart, shown = page.get("chart", "UIRadar"), 0
    local function showNext()
        shown = shown % #outfits + 1
        chart:DrawPolygon(5, outfits[shown])
    end
    page.onClick("next", showNext)
    showNext()
end
