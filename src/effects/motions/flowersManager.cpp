/*
 * Keeps a shower of petals going from one coroutine, which starts once the screen has been
 * measured. Each round launches a wave with at most one petal to a column and then waits 0.1 to
 * 0.5 seconds. Petals are pooled: a launch takes an idle one from `listFlowers` and copies
 * `modleRes` only if there is none.
 */
#include "effects/motions/flowersManager.h"

#include <algorithm>
#include <cmath>

#include "effects/motions/flowerCell.h"
#include "effects/tweeners/TweenRectTransform.h"
#include "engine/drawing/Screen.h"
#include "engine/time/Clock.h"

namespace dorvo {

void flowersManager::onStart() {
    DorvoComponent::onStart();
    if (!modleRes || iScreenNum <= 0) return;
    fScreenWhide = static_cast<float>(Screen::width());
    fScreenHeight = static_cast<float>(Screen::height());
    endPosY = -Screen::height() - startPosY - 20;
    // 1920 by 1080 with 100 squares gives sqrt(20736) = 144 for the side, and so 13 columns. The
    // lower bound of 1 keeps `everyNum` from rounding to 0.
    float side = std::max(1.0f, std::sqrt(fScreenWhide * fScreenHeight / static_cast<float>(iScreenNum)));
    everyNum = static_cast<std::int32_t>(side + 0.5f);
    listFlowers.push_back(modleRes);
    start(waves(this, static_cast<std::int32_t>(fScreenWhide / side)));
}

Routine flowersManager::waves(Ref<flowersManager> self, std::int32_t columns) {
    while (self->modleRes) {
        self->launchWave(columns);
        Wait pause = seconds(Random::between(0.1f, 0.5f));
        co_await pause;
    }
}

void flowersManager::launchWave(std::int32_t columns) {
    std::vector<std::int32_t> places;
    for (std::int32_t column = 0; column < columns; ++column) {
        std::int32_t x = Random::whole(0, everyNum) + column * everyNum;
        // The list holds `column` entries at this point, so the random index never passes its end.
        // The mixed order makes it a matter of chance which column the loop below leaves out by
        // starting at 1.
        places.insert(places.begin() + Random::whole(0, column), x);
    }
    for (std::size_t i = 1; i < places.size(); ++i) launch(static_cast<float>(places[i]));
}

flowerCell& flowersManager::idlePetal() {
    for (const Ref<flowerCell>& petal : listFlowers)
        if (petal && !petal->isMove) return *petal;
    Ref<SceneObject> made = modleRes->sceneObject().copy(modleRes->transform().parent());
    made->transform().setLocalRotation(Quaternion(1, 0, 0, 0));
    made->setName(std::to_string(listFlowers.size() + 1));
    return *listFlowers.emplace_back(made->get<flowerCell>());
}

float flowersManager::drifted(float x) const {
    if (!isAngle) return x;
    // `endPosY` is negative, so subtracting the drift moves a petal to the right. At -1120 the
    // drift is -101: a petal beyond the randomly drawn threshold ends 101 further right, the
    // others 101 further left.
    auto drift = static_cast<float>(endPosY / 11);
    return x > fScreenWhide / static_cast<float>(Random::whole(1, 6)) ? x - drift : x + drift;
}

void flowersManager::launch(float x) {
    flowerCell& petal = idlePetal();
    // Claimed at once, or the next launch of the same wave could pick this petal again.
    petal.isMove = true;
    petal.sceneObject().setActive(true);
    TweenRectTransform& tween = *petal.tween;
    tween.sceneObject().setActive(true);
    float scale = Random::between(0.8f, 1.2f), half = scale * petal.pos->rect().width / 2;
    petal.transform().setLocalScale({scale, scale, 1});
    if (x < half) x = half + 5;
    if (flowerType != FlowerType::Transverse) {
        bool rises = flowerType == FlowerType::Upward;
        tween.from = Vector3(x, rises ? endPosY : startPosY, 0);
        tween.to = Vector3(rises || flowerType == FlowerType::Down ? drifted(x) : x, rises ? startPosY : endPosY, 0);
    }
    // A draw of 2 at scale 1 gives 4 seconds. The extremes are 1 second (4 / 0.8) and about 5.2 (1
    // / 1.2).
    tween.duration = 6 - Random::between(1, 4) / scale;
    // A reused petal's tween has already run to its end, so it must be rewound before it can play
    // forward again.
    tween.ResetToBeginning();
    tween.PlayForward();
}

void flowersManager::describe(ClassOf<flowersManager>& it) {
    it.extends<DorvoComponent>();
    it.field("modleRes", &flowersManager::modleRes);
    it.field("flowerType", &flowersManager::flowerType);
    it.field("isAngle", &flowersManager::isAngle);
    it.field("iScreenNum", &flowersManager::iScreenNum);
    it.field("startPosY", &flowersManager::startPosY);
    it.holds(&flowersManager::listFlowers);
}
DORVO_CLASS(flowersManager);

}  // namespace dorvo
