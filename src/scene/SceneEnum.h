#pragma once

namespace dorvo {

/// The names of the game's scenes.
class SceneEnum {
public:
    static constexpr const char* scene0 = "LoadingScene";
    static constexpr const char* scene2 = "MainCityScene";
    static constexpr const char* scene3 = "BattleScene";
};

}  // namespace dorvo
