/*
 * Gives a petal a new random opacity every 0.2 seconds while it is enabled, and marks it free
 * again when its tween finishes.
 */
#include "effects/motions/flowerCell.h"

#include "effects/tweeners/TweenRectTransform.h"
#include "engine/scene/GetOrAdd.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"

namespace dorvo {

void flowerCell::onCreated() {
    if (!tween) tween = getOrAdd<TweenRectTransform>(sceneObject());
    if (!pos) pos = sceneObject().rectTransform();
    if (!res) res = sceneObject().get<Image>();
    // `flowersManager` sets `isMove` at launch and takes only petals where it is false, so without
    // this each would fly just once.
    tween->AddOnFinished({this, &flowerCell::onLanded});
}

Routine flowerCell::twinkle(Ref<flowerCell> self) {
    while (self->res) {
        Color color = self->res->color();
        color.a = Random::unit();
        self->res->setColor(color);
        co_await seconds(0.2);
    }
}

void flowerCell::describe(ClassOf<flowerCell>& it) {
    it.extends<Component>();
    it.field("tween", &flowerCell::tween);
    it.field("pos", &flowerCell::pos);
    it.field("res", &flowerCell::res);
}
DORVO_CLASS(flowerCell);

}  // namespace dorvo
