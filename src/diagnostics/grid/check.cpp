#include "diagnostics/grid/check.h"

#include <glm/common.hpp>

#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/events/EventSystem.h"

namespace dorvo {
namespace {

constexpr Vector2 pictureSize{640, 1120};
constexpr int rightButton = 1, middleButton = 2;
const std::string subfolder = "checkGroupConfig";

/// A cell is a pixel at least.
void requireSize(float columns, float rows) {
    if (!(columns >= 1 && columns <= pictureSize.x && rows >= 1 && rows <= pictureSize.y))
        throw FormatError("a grid can't be " + text::of(columns) + " by " + text::of(rows));
}

std::string pathOf(const std::string& name) {
    if (name.find_first_of(std::string_view("/\\\0", 3)) != name.npos) throw ArgumentError("a grid's name is no path");
    return check::configFolder() + "/" + name + ".txt";
}

}  // namespace

std::string check::configFolder() {
    return (resourceFolder.empty() ? Folders::persistentData() : resourceFolder) + "/" + subfolder;
}

RawImage& check::checkImage() const { return *Ref<RawImage>(sceneObject().get<RawImage>()); }

void check::onStart() {
    if (checkImage().texture()) checkImage().texture()->setWrap(Texture::Wrap::repeat);
    Rect cells = checkImage().uvRect();
    requireSize(cells.width, cells.height);
    if (mapCheck.empty()) replaceGrid(Rows(int(cells.height), std::vector<bool>(int(cells.width))));
    log::information("二维数组的宽：" + text::of(cells.width) + " 高：" + text::of(cells.height));
}

void check::onUpdate() {
    Vector2 mouse = Input::mousePosition();
    if (Input::isPressed(rightButton) && EventSystem::objectAt(mouse) == owner()) setFlower(mouse);
    if (Input::isReleased(middleButton) && objUi) objUi->setActive(!objUi->isActive());
}

void check::replaceGrid(Rows rows) {
    removeList();
    mapCheck = std::move(rows);
    glm::ivec2 cells(mapCheck.front().size(), mapCheck.size());
    checkImage().setUvRect({0, 0, float(cells.x), float(cells.y)});
    cellSize_ = pictureSize / Vector2(cells);
    modelRes->rectTransform().setSizeDelta(cellSize_);
    for (int row = 0; row < cells.y; ++row)
        for (int column = 0; column < cells.x; ++column)
            if (mapCheck[row][column]) buildFlower(column, row);
}

void check::setFlower(Vector2 position) {
    if (mapCheck.empty()) return;
    const RectTransform& area = checkImage().rectTransform();
    Canvas* canvas = checkImage().canvas();
    std::optional<Vector2> point = area.toLocalPoint(position, canvas ? canvas->camera().get() : nullptr);
    if (!point) return;
    Vector2 cell = glm::floor((*point - Vector2(area.rect().x, area.rect().y)) / cellSize_);
    if (!Rect{0, 0, float(mapCheck.front().size()), float(mapCheck.size())}.contains(cell)) return;
    int column = int(cell.x), row = int(cell.y);
    if (mapCheck[row][column]) return;
    mapCheck[row][column] = true;
    buildFlower(column, row);
}

void check::buildFlower(std::int32_t column, std::int32_t row) {
    if (row < 0 || row >= std::ssize(mapCheck) || column < 0 || column >= std::ssize(mapCheck[row]))
        throw ArgumentError("the grid has no such cell");
    Ref<SceneObject> marker = objList.emplace_back(modelRes->sceneObject().copy(&transform()));
    marker->setName(std::to_string(column) + "_" + std::to_string(row));
    marker->rectTransform()->setAnchoredPosition(cellSize_ * Vector2(column, row));
    marker->transform().setLocalScale(Vector3(1));
    marker->setActive(true);
    Ref<Button>(marker->get<Button>())->onClick().add([self = Ref<check>(this), marker, column, row](const Value&) {
        if (std::erase(self->objList, marker)) self->mapCheck[row][column] = false;
        marker->destroy();
    });
}

void check::removeList() {
    for (const Ref<SceneObject>& marker : std::exchange(objList, {}))
        if (marker) marker->destroy();
}

void check::WriteFlowerTxt(const std::string& name) const {
    std::string text;
    for (const std::vector<bool>& row : mapCheck) {
        if (!text.empty()) text += ";\r\n";
        for (std::size_t column = 0; column < row.size(); ++column)
            text.append(column ? "," : "").append(row[column] ? "1" : "0");
    }
    Files::write(pathOf(name), text);
}

void check::LoadFlower(const std::string& fileName) {
    std::string name = fileName.ends_with(".txt") ? fileName.substr(0, fileName.size() - 4) : fileName;
    std::string path = pathOf(name);
    Ref<TextAsset> builtIn = Files::isFile(path) ? nullptr : Resources::load<TextAsset>(subfolder + "/" + name);
    replaceGrid(parse(builtIn ? builtIn->text() : Files::readText(path)));
}

check::Rows check::parse(const std::string& text) {
    Rows rows;
    for (const std::string& line : text::split(text, ";")) {
        std::vector<bool>& row = rows.emplace_back();
        for (const std::string& cell : text::split(line, ",")) {
            std::optional<std::int32_t> value = text::to<std::int32_t>(text::trim(cell));
            if (!value) throw FormatError("a cell of the grid is no number");
            row.push_back(*value == 1);
        }
        if (row.size() != rows.front().size()) throw FormatError("the rows of the grid differ in length");
    }
    requireSize(rows.empty() ? 0 : float(rows.front().size()), float(rows.size()));
    return rows;
}

void check::describe(ClassOf<check>& it) {
    it.extends<Component>();
    it.field("modelRes", &check::modelRes);
    it.field("objUi", &check::objUi);
    it.variable("resourceFolder", &check::resourceFolder);
    it.operation("setFlower", &check::setFlower);
    it.operation("buildFlower", &check::buildFlower);
    it.operation("removeList", &check::removeList);
    it.operation("WriteFlowerTxt", &check::WriteFlowerTxt);
    it.operation("LoadFlower", &check::LoadFlower);
    it.holds(&check::objList);
}
DORVO_CLASS(check);

}  // namespace dorvo
