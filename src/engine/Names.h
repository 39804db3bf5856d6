#pragma once

// Forward declarations of the engine's classes.
inline namespace Engine {

class Animator;
class Attributes;
class AudioSource;
class CanvasGroup;
class CircleCollider;
class Figure;
class Image;
class Label;
class Object;
class ObjectPool;
class PolygonCollider;
class RectTransform;
class Renderer;
class SceneLoad;
class ScrollRect;
class SkeletonAnimator;
class SpriteRenderer;
class Tween;
class UIEffect;
class WorldText;
struct HttpAnswer;
struct Pointer;
struct TemplateClass;
struct TextColorSet;

}  // namespace Engine
