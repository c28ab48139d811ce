#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/ui/events/EventHandler.h"

namespace dorvo {

class Image;
class RawImage;

/// A designers' tool: a grid over a picture of 640 by 1120, whose cells are marked by a touch and cleared by a click on
/// their marker. It has as many cells as its raw image repeats its texture. See the scene "gridTool".
///
/// A file has a row of 0 and 1 for each row from the bottom, with "," between the cells and ";" and a line end between
/// the rows.
class check : public Component, public EventHandler {
public:
    static void describe(ClassOf<check>& it);

    /// Marks the cell at a point of the screen, if there is one.
    void setFlower(Vector2 position);
    /// Puts a marker on a cell.
    void buildFlower(std::int32_t column, std::int32_t row);
    /// Destroys all markers.
    void removeList();

    // Both fail for a name that leads out of the folder.
    void WriteFlowerTxt(const std::string& name) const;
    /// From the folder, or else from the built-in resources. It replaces the grid, its size too; a file that is no grid
    /// fails and changes nothing.
    void LoadFlower(const std::string& fileName);

    /// Where the files are: `resourceFolder`, or the data folder while that is empty, and in it "checkGroupConfig".
    static std::string configFolder();
    static inline std::string resourceFolder;

    void onStart() override;
    void onUpdate() override;
    bool handles(EventKind kind) const override { return kind == EventKind::down; }
    void onPointerDown(PointerEventData& event) override { setFlower(event.position); }

    Ref<Image> modelRes;     ///< the model of a marker, with a button
    Ref<SceneObject> objUi;  ///< the control panel, which the middle mouse button shows and hides

private:
    using Rows = std::vector<std::vector<bool>>;
    static Rows parse(const std::string& text);
    void replaceGrid(Rows rows);
    RawImage& checkImage() const;

    Rows mapCheck;
    Vector2 cellSize_{0};
    std::vector<Ref<SceneObject>> objList;
};

}  // namespace dorvo
