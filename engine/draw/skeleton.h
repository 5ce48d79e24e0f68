#pragma once

#include "engine/scene/node.h"

#include <optional>

// A figure of pictures on moving bones: dragons, monsters, people, parts of the map. Its position is where
// its root stands, whatever the anchor, for it has no size of its own; getBounds() tells what it fills.
// Figures of the same files share what was read from them.
class Skeleton : public Node {
public:
    // `scale` is that of the drawing; the node's own scale comes on top. Null, and a line in the log, when
    // a file is missing or damaged.
    static Skeleton* create(std::string_view skeletonFile, std::string_view atlasFile, float scale = 1) {
        return make<Skeleton>(skeletonFile, atlasFile, scale);
    }
    bool init(std::string_view skeletonFile, std::string_view atlasFile, float scale);
    Skeleton();
    ~Skeleton() override;

    // --- animations: of several tracks, the higher ones go over the lower ----------------------------
    // Begins at once, in place of what the track plays and has queued. Once it has ended, its last pose
    // stays. `onEnd` is called at the end, or at the end of each loop. An unknown name changes nothing and
    // gives false.
    bool play(int track, std::string_view name, bool loop, std::function<void()> onEnd = {});
    // Begins after what the track plays, at the end of its loop; with a delay, that long after its start.
    bool queue(int track, std::string_view name, bool loop, double delay = 0,
               std::function<void()> onEnd = {});
    void clear(int track);  // its pose is gone too
    std::string_view playing(int track) const;

    void setTimeScale(double factor);

    double duration(std::string_view name) const;  // 0 when there is none
    std::vector<std::string> animations() const;

    // --- the figure as it stands now, in the node -----------------------------------------------------
    Rect getBounds() const;  // of all its pictures
    // Of a slot, the middle of its picture.
    std::optional<Point> find(std::string_view boneOrSlot) const;

    void enter() override;
    void leave() override;

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;

private:
    struct State;

    std::unique_ptr<State> state;
    Timer timer = 0;
};
