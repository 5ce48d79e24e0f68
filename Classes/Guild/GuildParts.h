#pragma once

#include "Classes/Common/SearchBox.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Model/Player/Guild.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"
#include "engine/ui/scrollview.h"

#include <functional>

// What the guild's windows have in common.

// The player's relation to a guild, as the server has it.
enum Membership { NoGuild, Member, Applied, Invited };

Ref<Guild> sampleGuild();  // for windows that are opened without one

Node* monsterFigure(int monster, float scale);  // it moves; null for one that nobody knows

Sprite* guildEmblem();
Sprite* smallEmblem(std::string_view frame = "guild/emblem_box_s");

// A label that shows what the player's guild has now, which changes below many windows.
Label* guildLabel(const TextStyle& style, std::function<std::string(const Guild&)> value);
std::string membersText(const Guild& guild);  // "4/6"
std::string pointsText(const Guild& guild);   // and what the next level needs, if there is one
Node* guildPlate(const Guild& guild, Label* members, Label* points);  // with its rank

// A text with the hours, minutes and seconds of a wait.
std::string waitText(std::string_view key, int seconds);

void openLobby();

Param guildNo();  // the player's, for requests

void learnMoney(const Reply& reply);  // others spend the guild's rubies, too

// How far a blessing has grown.
constexpr int highestBuf = 6;
Node* bufGauge(const std::string& fill, int level);

// What members write can be longer than its place.
ScrollView* longText(const std::string& words, TextStyle style, Size room);

SearchBox* guildSearch(SearchBox::Search search);  // for a guild's name

// The bar above all of the guild's windows. It shows what the guild has now.
class GuildStatusBar : public Layer {
public:
    enum Back { ToWorldmap = 1, ToLobby };

    static GuildStatusBar* create(int membership, int back) { return make<GuildStatusBar>(membership, back); }
    bool init(int membership, int back);

private:
    Node* addBox(float right, float width, std::string_view icon);
    void addGuild();
};
