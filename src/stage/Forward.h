#pragma once

// The stage, for headers that only refer to it.
namespace Vantle {

class Animator;
class Camera;
class CameraPathAnimator;
class Light;
class Material;
class Mesh;
class ModelRenderer;
class Painter;
class ParticleSystem;
class PhysicsCollider;
class PickCollider;
class Rigidbody;
class SoundInstance;
class Texture;
class UIButton;
class UIEventCamera;
class UIInput;
class UIPanel;
class UIScrollView;
class UISlider;
class UISprite;
class UIText;
class UITexture;
class UIToggle;
class UITweener;
class UIWidget;

}  // namespace Vantle
