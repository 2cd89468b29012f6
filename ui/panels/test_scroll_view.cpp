/*
 * Fills a scroll list with twenty numbered rows whose heights are drawn at random, so that the
 * list has to cope with uneven rows.
 */
#include "ui/panels/test_scroll_view.h"

#include "engine/base/clock.h"
#include "engine/elements/text.h"

namespace HotFixProject::Controller {
namespace {

constexpr int Rows = 20;
constexpr float RowWidth = 600;

struct testData final : ny_ScrollviewItem {
    // The height is drawn anew at each refresh, so a row can change its size; RefreshFinish()
    // comes after text and size are set.
    void RefreshData(engine::Node& view) override {
        txTest = view.at("Text").need<engine::Text>();
        txTest->setText("test_scrollview " + std::to_string(Index));
        view.setSize({RowWidth, static_cast<float>(engine::visualRandomInt(100, 300))});
        RefreshFinish();
    }
    // Before its first refresh a row has no text node and gives "null" with its index.
    std::string toString() const override { return txTest ? txTest->text() : "null " + std::to_string(Index); }

    engine::Ref<engine::Text> txTest;
};

}  // namespace

void testScrollView::Init() {
    engine::Node& list = child("ScrollView");
    sView = std::make_unique<ny_Scrollview>(list, ny_Scrollview::SVConfig{});
    // The pattern for the rows is handed over before the data that needs it.
    sView->AddItem(list.at("item"));
    std::vector<ny_Scrollview::ItemPtr> rows;
    for (int i = 0; i < Rows; ++i) rows.push_back(std::make_shared<testData>());
    sView->SetDatas(rows, 1);
}

}  // namespace HotFixProject::Controller
