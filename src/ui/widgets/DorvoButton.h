#pragma once
#include "engine/ui/controls/Selectable.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

class Button;
class DorvoLoader;
class Text;
class UIAtlas;

/// A button: the engine's button and the image on its object, and the text "Label" below it. Each may be missing.
///
/// It shrinks while it is pressed and is gray while it is disabled. Clicks and their sound are those of every widget.
///
/// It takes charge of its image at its first use, or when somebody listens for presses. Until then that is as its
/// template has it.
class DorvoButton : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoButton>& it);
    void onStart() override {}

    std::string label() const;
    void setLabel(const std::string& label);

    /// Its sprite, as a `SpriteSource`. An atlas that isn't there is loaded; "onCompleteEvent" says that it shows.
    /// One whose load failed can be set again.
    const std::optional<std::string>& source() const { return source_; }
    void setSource(const std::optional<std::string>& source);
    Ref<Sprite> normalSprite() const;
    void setNormalSprite(const Ref<Sprite>& sprite);
    /// One of `&SpriteState::highlighted`, `pressed` and `disabled`. It has those only while it swaps sprites.
    using State = Ref<Sprite> SpriteState::*;
    Ref<Sprite> stateSprite(State state) const;
    void setStateSprite(State state, const Ref<Sprite>& sprite);
    /// Nothing unless the atlas is loaded.
    void setStateSource(State state, const std::string& source);
    /// 0 is none, 1 tints, 2 swaps sprites, 3 plays clips.
    void setTransition(std::int32_t transition);

    /// Of its image, as it was set last.
    float alpha() const { return alpha_; }
    void setAlpha(float alpha);
    /// Of the image that shows its state.
    float buttonNormalAlpha() const;
    void setButtonNormalAlpha(float alpha);
    void checkMaterialKeyword();

    struct Unpressed {
        Ref<Sprite> own, pressed;
        bool isCopied = false;
    };
    /// Looks pressed for as long as it is selected.
    void setSelected(bool selected) override;
    /// That look for any button. Its own sprite is put aside meanwhile, and dropped by a copy that was given another.
    static void showPressed(const Button& button, bool pressed, Unpressed& unpressed);
    void setEnabled(bool enabled) override;
    bool isEnable() const override;
    void toGray(bool gray);

    /// For the tutorial: a press doesn't show until `recoverState`.
    void saveState();
    void recoverState();

    /// Ends the events of a long press.
    void stopFrame();

    bool enbaleClickScale = true;        // it shrinks while it is pressed, and then has the scale 1
    bool continueMouseDownBool = false;  // from its tenth frame on, a press sends "continueMouseDownEvent" in each
    std::string loadBindScene;           // keeps the atlases that it loads

    void onCopied(const Component& original) override;

protected:
    void myAwake() override;
    void onEnd() override;
    void _callMouseEvt(const std::string& name) override;
    void createClickEvent() override;
    void createMouseDownHandle() override;
    void createMouseUpHandle() override;

    WidgetPart<Button> button{this};
    WidgetPart<Image> image{this};
    WidgetPart<Text> labelText{this, "Label"};

private:
    Ref<Image> targetImage() const;
    bool swapsSprites() const;
    bool isCurrent(const std::optional<std::string>& source) const;
    Ref<ResTempData> newRequest() const;
    bool showSource();
    void loadAtlas();
    void onAtlasLoaded(DorvoEvent&);
    void onAtlasError(DorvoEvent&);
    void restoreMaterials();
    void hearPresses();
    void onPress(BaseEventData&);
    void onRelease(BaseEventData&);
    void onLeave(BaseEventData& event) { onRelease(event); }
    void onHeldFrame(const Arguments&);

    std::string label_;  // while there is no text to show it
    std::optional<std::string> source_;
    std::string spriteName_;  // stays when a source names none
    Ref<DorvoLoader> atlasloader;
    bool lacksAtlas_ = false;  // its source hasn't shown yet
    Ref<UIAtlas> atlas_;       // that of the source that shows
    float alpha_ = 1;
    Ref<Material> firstMaterial_;
    Unpressed unselected_;
    std::int32_t holdListener_ = 0, heldFrames_ = 0;
    bool isShrunk_ = false, isGray_ = false;
    // For the tutorial.
    bool isSaved_ = false;
    ColorBlock savedColors_;
    SpriteState savedSprites_;
};

}  // namespace dorvo
