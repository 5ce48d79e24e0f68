#pragma once

#include "Classes/Colosseum/CapsuleWarField.h"
#include "engine/scene/scene.h"

#include <optional>

// Where the twenty of a capsule war gather. Who comes back to one that goes on brings nothing to choose.
class CapsuleWarScene : public Layer {
public:
    static Scene* createScene(std::optional<capsulewar::Buffs> chosen) {
        return Scene::of(make<CapsuleWarScene>(std::move(chosen)));
    }
    bool init(std::optional<capsulewar::Buffs> chosen);

private:
    void onRequestData();
    bool onReceiveData(const Reply& reply);  // false: there is nothing more to wait for
    bool payFor(const Reply& reply);
    void showCount();
    void goBack();

    std::optional<capsulewar::Buffs> chosen;
    Ref<CapsuleWarField> field;
    Ref<Label> count;
    int room = 0;
};
