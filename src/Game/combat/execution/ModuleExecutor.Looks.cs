using System.Numerics;
using Engine;

/// <summary>
/// How an executor looks. Executors come from the pool, so each attack first restores the template's looks and then
/// applies its own.
/// </summary>
public partial class ModuleExecutor
{
    public required SceneObject visual,
        shadow;

    /// <summary>Animates the visual, for attacks that bring an animator of their own.</summary>
    public required Animator animator;

    const float GrowSeconds = 0.07f,
        SmallestPart = 0.3f;

    readonly List<SpriteRendererDefaultState> _sprites = [];
    double _grownAt;

    /// <summary>How large the visual is, compared to its full size.</summary>
    float _shownPart = 1;
    Placed _ownPlace,
        _visualPlace,
        _shadowPlace;
    float _radius;
    Rotator? _rotator;
    Ref<SceneObject> _spawnedVisualObject,
        _moduleVisualInstance;

    /// <summary>
    /// The effect that warned of the attack. Modules may let it fly along. Code that sets this to null must return the
    /// effect to the pool.
    /// </summary>
    public SceneObject? spawnedVisualObject
    {
        get => _spawnedVisualObject.Now;
        set => _spawnedVisualObject = value;
    }

    bool IsGrowing => _shownPart < 1;

    Figure Body => visual.Need<Figure>();

    /// <summary>Moves the executor together with the effect that warned of the attack.</summary>
    public void MoveTo(Vector3 place)
    {
        Position = place;
        TakeWarningAlong();
    }

    /// <summary>Moves the effect that warned of the attack to where the executor is now.</summary>
    public void TakeWarningAlong()
    {
        if (spawnedVisualObject is { } announced)
            announced.Position = Object.Position;
    }

    void RememberLooks()
    {
        _ownPlace = new(Object);
        _visualPlace = new(visual);
        _shadowPlace = new(shadow);
        var sprites = new List<Sprite>();
        Object.GetAllInChildren(sprites, alsoInactive: true);
        foreach (Sprite sprite in sprites)
            _sprites.Add(new(sprite));
        _radius = Trigger.radius;
    }

    void RestoreLooks()
    {
        _rotator?.IsOn = false;
        animator.IsOn = false;
        Object.LocalScale = _ownPlace.Scale;
        Object.LocalAngle = _ownPlace.Angle;
        _visualPlace.GiveBackTo(visual);
        _shadowPlace.GiveBackTo(shadow);
        foreach (SpriteRendererDefaultState sprite in _sprites)
            sprite.GiveBack();
    }

    void Dress(in VisualData look)
    {
        DressVisual(look);
        Move(look);
        Vector2 wider = Factor(look.moduleColliderScaleOverride);
        Trigger.radius = _radius * (wider.X + wider.Y) / 2;
        if (look.moduleVisualPrefab is not null)
            _moduleVisualInstance = Pool.GetIn(look.moduleVisualPrefab, visual);
        shadow.IsOn = look.useShadow;
    }

    void DressVisual(in VisualData look)
    {
        if (look.disableModuleVisualHeightOffset)
            visual.LocalPosition = default;
        visual.LocalScale = _visualPlace.Scale * Factor(look.childTransformScaleOverride);
        Body.picture = look.moduleSprite;
        Body.IsOn = look.moduleSprite is not null;
        // The figure may still hold the pose of the last attack, which had other parts.
        Body.Pose = default;
    }

    /// <summary>Some attacks are animated, others only spin.</summary>
    void Move(in VisualData look)
    {
        if (look.animatorController is not null)
        {
            animator.machine = look.animatorController;
            animator.IsOn = true;
            animator.FollowTransitions();
        }
        else if (look is { moduleSprite: not null, moduleRotationSpeed: not 0 })
        {
            _rotator ??= visual.Add(new Rotator { IsOn = false });
            _rotator.rotationSpeed = new(0, 0, look.moduleRotationSpeed);
            _rotator.IsOn = true;
        }
    }

    /// <summary>
    /// A projectile starts small and grows quickly, since at full size it would cover the face of its thrower.
    /// </summary>
    void BeginToGrow()
    {
        _grownAt = Clock.Time + GrowSeconds;
        _shownPart = 1;
        if (IsProjectile)
            Grow();
    }

    /// <summary>Scales relative to the current size, since others may enlarge the visual while it grows.</summary>
    void Grow()
    {
        float before = _shownPart;
        _shownPart = float.Lerp(1, SmallestPart, Math.Clamp((float)(_grownAt - Clock.Time) / GrowSeconds, 0, 1));
        visual.LocalScale *= _shownPart / before;
    }

    void ReleaseVisuals()
    {
        Pool.Return(_spawnedVisualObject.Now);
        Pool.Return(_moduleVisualInstance.Now);
        _spawnedVisualObject = _moduleVisualInstance = default;
    }

    /// <summary>A file that leaves the scale out means 1.</summary>
    static Vector2 Factor(Vector2 written) => written == default ? Vector2.One : written;

    readonly struct Placed(SceneObject from)
    {
        readonly Vector2 _position = from.LocalPosition;

        public Vector2 Scale { get; } = from.LocalScale;
        public float Angle { get; } = from.LocalAngle;

        public void GiveBackTo(SceneObject thing)
        {
            thing.LocalPosition = _position;
            thing.LocalScale = Scale;
            thing.LocalAngle = Angle;
        }
    }
}
