#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/data.h"
#include "engine/scene/destroy_hook.h"
#include "engine/scene/node.h"
#include "ui/lists/row_drag.h"
#include "ui/lists/row_views.h"
#include "ui/lists/row_window.h"

/// One row of a ny_Scrollview: it knows its data, fills a view when it gets one, and reports as soon as the view's
/// height is final.
class ny_ScrollviewItem : public std::enable_shared_from_this<ny_ScrollviewItem> {
  public:
    virtual ~ny_ScrollviewItem() = default;

    engine::Ref<engine::Node> gameObject;
    int Index = 0;
    /// Which of the list's templates it uses.
    int item_idx = 0;

    /// Fills the view; calls RefreshFinish once its size is final, now or later.
    virtual void RefreshData(engine::Node& view) = 0;
    virtual void OnRecycle() {}
    virtual void OnReceiveMsg(const std::string& /*msg*/, const engine::Data& /*data*/) {}
    /// Of its view; nothing without one.
    virtual engine::Vec2 Size() const { return gameObject ? gameObject->size() : engine::Vec2{}; }
    /// What it shows, for whoever looks for a mistake.
    virtual std::string toString() const { return ""; }
    void RefreshFinish();

  private:
    friend class ny_Scrollview;
    float height() const { return Size().y; }
    float center() const { return gameObject ? gameObject->localPosition().y : 0; }
    float upperEdge() const { return center() + height() / 2; }
    float lowerEdge() const { return center() - height() / 2; }

    /// It has reported since it got its view; it has its place among its neighbours.
    bool isRefresh = false, isShow = false;
    std::function<void(ny_ScrollviewItem&)> onRefresh;
};

/// A vertical list whose rows have any height, known only after they were filled. Only the rows of a window have views;
/// each is placed beside its neighbour as soon as both have reported.
class ny_Scrollview {
  public:
    enum class SVType { TOP, BOTTOM };
    struct SVConfig {
        /// The edge from which the rows start.
        SVType type = SVType::TOP;
        /// Rows follow their numbers; else the other way round.
        bool startAt0 = true;
        float spacing = 10, top = 0, bottom = 0;
        /// Rows that have views; more only where these don't fill the list.
        int init_count = 10;
        bool dragable = true, iDebug = false;
    };
    using ItemPtr = std::shared_ptr<ny_ScrollviewItem>;

    ny_Scrollview(engine::Node& go, const SVConfig& conf);
    ~ny_Scrollview();
    ny_Scrollview(const ny_Scrollview&) = delete;
    ny_Scrollview& operator=(const ny_Scrollview&) = delete;

    /// Registers a kind of row; its number is the order of the calls.
    void AddItem(engine::Node& rowTemplate);
    /// These kinds of rows and no others, for a list that starts over.
    void SetItems(const std::vector<engine::Ref<engine::Node>>& rowTemplates);
    /// A place from 0 to 1 shows that part of the rows; any other shows nothing yet.
    void SetDatas(std::vector<ItemPtr> items, float place);
    /// A list that shows its end follows the new row; `goThere`: so does any other.
    void AddData(const ItemPtr& item, bool goThere = false);
    void SetValue(float place);
    /// `forget` destroys the views too, and the list takes no rows until it gets templates again.
    void Clear(bool forget);
    void SendMsgToItem(const std::string& msg, const engine::Data& data, bool onlyShown);

    const std::vector<ItemPtr>& datas() const { return data_list; }
    const std::vector<ItemPtr>& shown() const { return show_list; }

    engine::Ref<engine::Node> gameObject, Content;
    SVConfig config;

  private:
    float listHeight() const { return gameObject->size().y; }
    void setContentY(float y);
    /// None while no row has its place.
    std::optional<RowDrag::Edges> edges() const;

    bool showsEnd() const;
    void showWindow(const RowWindow& window);
    void fill();
    void create_item(ny_ScrollviewItem& item);
    void recycle_item(const ItemPtr& item);

    void onItemRefresh(const ny_ScrollviewItem& item);
    void placeRows();
    void keepPlace();
    void debug(std::string_view what, const ny_ScrollviewItem& item, std::string_view view = {}) const;

    /// The place that was asked for, until a finger moves the rows.
    std::optional<float> sValue;
    /// The outermost rows that have their places.
    ItemPtr top_item, bottom_item;
    RowWindow window_;
    /// Its rows.
    std::vector<ItemPtr> show_list;
    std::vector<ItemPtr> data_list;
    RowViews views_;
    std::unique_ptr<RowDrag> drag_;
    engine::DestroyHook hook_;
};
