/*
 * Shows one of the goods sold for money and starts its purchase on a click. The click reads
 * gooddata only when it happens, so Init must have filled it by then.
 */
#include "economy/shop/good_item.h"

#include "core/tools/loger.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "ui/look/copied_look.h"
#include "ui/touch/util_button.h"

void GoodItem::Awake() {
    Util_Button::Register(gameObject->at("btn_Buy").need<engine::Button>(), [this] {
        SDK::Coffer::Buy(gooddata);
        Loger::Debug("购买金币！：" + gooddata->gPrice);
    });
}

void GoodItem::Init(const SDK::Goods& goods, int count) {
    gooddata = goods;
    static constexpr const char* heaps[] = {"gold/gold1", "gold/gold2", "gold/gold3"};
    // Rounded up, so that the index stays below 3: of 7 goods, 3 share a heap and the last, at 6,
    // gets 6 / 3 = 2. `count` must be at least 1, or the division below fails.
    const int perHeap = (count + 2) / 3;
    copyLook(gameObject->at(heaps[Count / perHeap]), gameObject->at("icon"));
    gameObject->at("number").need<engine::Text>().setText("x" + goods.ticket);
    gameObject->at("btn_Buy/Text").need<engine::Text>().setText(goods.gPrice);
}
