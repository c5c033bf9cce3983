#pragma once

#include <memory>
#include <optional>

#include "stage/Forward.h"
#include "stage/render/Renderer.h"
#include "stage/templates/Component.h"

namespace Vantle {

class UIBatches;

// Soft cuts off what lies outside the clip region; Texture also takes a picture's alpha as a mask.
ENUM(UIClipping, int, None, Soft, Texture)

// Draws, fades and clips the widgets below it. While it is disabled, they belong to the next panel above.
//
// With a depth of 0 a panel stays at its place in the tree. With any other, or on another layer, it is lifted
// out and drawn in the order of its final depth, which is its own plus that of all panels above it. Other
// renderers below a lifted panel, such as particles, are drawn right after its widgets.
class UIPanel : public Renderer {
public:
    UIPanel();
    ~UIPanel() override;

    UIClipping Clipping = UIClipping::None;
    Vector2 ClipSize;  // without one, the region is that of the widget on this object
    Vector2 ClipCenter;
    Vector2 ClipSoftness;  // the width of the edges that fade
    std::string ClipTexture;

    // The enabled ones.
    static const std::vector<UIPanel*>& AllPanels();
    // The nearest enabled one on this object or above it, or null.
    static UIPanel* Of(const Vantle::Transform& transform);
    UIPanel* Parent() const;

    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }
    int Depth() const { return _depth; }
    void SetDepth(int depth) { _depth = depth; }
    int FinalDepth() const;

    // In its object's space.
    Bounds ClipRegion() const;
    // The region that this panel and those above it leave visible, in its object's space; none if none clips.
    std::optional<Bounds> FinalClipRegion() const;
    bool IsVisible(const Vector3& worldPoint) const;
    // Whether any part of it lies in the region.
    bool IsVisible(const UIWidget& widget) const;

    int Queue() const override { return RenderQueue::Transparent; }
    void AddCovers(const Painter& painter, std::vector<Rect>& covers) override;
    void Draw(Painter& painter) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class UIDrawOrder;

    float _alpha = 1;
    int _depth = 0;
    std::unique_ptr<UIBatches> _batches;

    SAVED_RECORD(UIPanel)
};

}  // namespace Vantle
