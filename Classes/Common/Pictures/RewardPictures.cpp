#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Model/Item/Reward.h"
#include "engine/base/text.h"

Sprite* Reward::picture() const {
    switch (kind) {
    case Gold: return Sprite::frame("item/medium/gold");
    case Diamonds: return Sprite::frame("item/medium/dia");
    case RankPoints: return Sprite::frame("colosseum/icon_ranking_point");
    case Code: return Sprite::frame("fortune/item_code");
    case Card: {
        Sprite* picture = Sprite::file(format("card/%d.jpg", no));
        picture->setScale(0.5f);
        return picture;
    }
    case Egg:
        if (no > 0) return Sprite::frame(getEggPicture(no));
        break;
    case EggPiece:
    case Item: break;
    }
    ::Item* item = ::Item::getItemByNo(no);
    return item ? getItemSpriteMedium(*item) : nullptr;
}
