#pragma once

namespace dorvo {

/// The names of the game's scenes.
class SceneEnum {
public:
    static constexpr const char* scene0 = "LoadingScene";
    static constexpr const char* scene1 = "CreateRoleScene";
    static constexpr const char* scene2 = "MainCityScene";
    static constexpr const char* scene3 = "BattleScene";
    static constexpr const char* scene5 = "SelectServerScene";
    static constexpr const char* scene7 = "PlotScene";
    static constexpr const char* scene70 = "deleteRes";
    static constexpr const char* scene72 = "deleteRes2";

    /// The names need no setting up.
    static void init() {}
};

}  // namespace dorvo
