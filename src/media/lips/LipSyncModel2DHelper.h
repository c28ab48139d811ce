#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace dorvo::Murvel {

/// Sets the parameters of a drawn, two-dimensional character, whose model another component of its object holds.
///
/// No library for such models comes with the framework. One that a game brings lists a class "Model2D" with an
/// operation `setParamFloat(id, value)`. Whatever is missing at the start is an error in the log.
class LipSyncModel2DHelper : public Component {
public:
    static void describe(ClassOf<LipSyncModel2DHelper>& it);
    void onStart() override;

    /// Does nothing until the model is found, a frame after the start.
    void SetParamFloat(const std::string& id, float value);

    std::string componentTypeName;  // with or without its namespace
    std::string model2DFieldName;

private:
    /// None, with the reason in the log, when anything is missing.
    Ref<Component> findHolder() const;
    static Routine takeModel(Ref<LipSyncModel2DHelper> self, Ref<Component> holder);

    Ref<Object> targetModel2D;
};

}  // namespace dorvo::Murvel
