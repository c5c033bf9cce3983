/*
 * Registers the interface's components and ties the interface to the frame. Pointer events are
 * updated in the input phase and reset in the clear phase, with the layout arranged after late
 * updates. InterfaceDrawing refreshes the draw order before a frame and paints in the overlay.
 */
#include "stage/render/Graphics.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UISpriteAnimation.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITexture.h"
#include "stage/ui/controls/UIInput.h"
#include "stage/ui/controls/UIPopupList.h"
#include "stage/ui/controls/UIScrollView.h"
#include "stage/ui/controls/UISlider.h"
#include "stage/ui/controls/UITextArea.h"
#include "stage/ui/controls/UIToggle.h"
#include "stage/ui/drawing/PaintedGui.h"
#include "stage/ui/drawing/UIDrawOrder.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEventListener.h"
#include "stage/ui/events/UIForwardEvents.h"
#include "stage/ui/layout/UIAnchor.h"
#include "stage/ui/layout/UIGrid.h"
#include "stage/ui/layout/UITable.h"

namespace Vantle {
namespace {

// The interface's part in each frame that is drawn.
class InterfaceDrawing : public Trackable {
public:
    InterfaceDrawing() {
        Graphics::BeforeFrame().Add(this, &InterfaceDrawing::OnBeforeFrame);
        Graphics::Overlay().Add(this, &InterfaceDrawing::OnOverlay);
    }

private:
    void OnBeforeFrame() { UIDrawOrder::Refresh(); }
    void OnOverlay(Painter* painter) { _gui.Draw(*painter); }

    PaintedGui _gui;
};

}  // namespace

void RegisterUiComponents() {
    RegisterComponents<UIRoot, UIPanel, UIWidget, UISprite, UISpriteAnimation, UIText, UITexture>();
    RegisterComponents<UIAnchor, UIGrid, UITable>();
    RegisterComponents<UIEventCamera, UIEventListener, UIForwardEvents, UICollider, BoxPickCollider,
                       ConvexPickCollider>();
    RegisterComponents<UIButton, UIToggle, UIProgressBar, UISlider, UIScrollView, UIInput, UITextArea,
                       UIPopupList>();

    World::AddSystem(FramePhase::Input, &UIEvents::Update);
    // Late updates still move things, as when UIButton shifts an anchor's offset, so arranging any
    // earlier would show such a shift a frame late.
    World::AddSystem(FramePhase::AfterLateUpdate, &UILayout::ArrangeAll);
    World::AddSystem(FramePhase::Clear, &UIEvents::Reset);
    // Static, so that it outlives this call and goes on receiving the two events. A second call
    // makes no second one, which would paint the interface twice.
    static InterfaceDrawing drawing;
}

}  // namespace Vantle
