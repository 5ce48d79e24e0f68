#include "Classes/Common/Pictures/RewardPictures.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "engine/base/text.h"

Sprite* pictureOf(const Reward& reward) {
    switch (reward.kind) {
    case Reward::Gold: {  // some sums have a picture of their own
        std::string sum = format("item/medium/gold_%d", reward.amount);
        return Sprite::frame(sheets::find(sum) ? sum : "item/medium/gold");
    }
    case Reward::Diamonds: return Sprite::frame("item/medium/dia");
    case Reward::RankPoints: return Sprite::frame("colosseum/icon_ranking_point");
    case Reward::Code: return Sprite::frame("fortune/item_code");
    case Reward::Card: {
        Sprite* picture = Sprite::file(format("card/%d.jpg", reward.no));
        picture->setScale(0.5f);
        return picture;
    }
    case Reward::Egg:
        if (reward.no > 0) return Sprite::frame(getEggPicture(reward.no));
        break;
    case Reward::EggPiece:
    case Reward::Item: break;
    }
    Item* item = Item::getItemByNo(reward.no);
    return item ? getItemSpriteMedium(*item) : nullptr;
}
