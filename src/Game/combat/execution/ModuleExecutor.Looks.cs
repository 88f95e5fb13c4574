using System.Numerics;
using Engine;

/// <summary>How it looks. Each attack dresses it anew and finds it as its template made it.</summary>
public partial class ModuleExecutor
{
    public SceneObject? visual,
        shadow;

    /// <summary>On the visual, for attacks that move by themselves.</summary>
    public Animator? animator;

    const float GrowSeconds = 0.07f,
        SmallestPart = 0.3f;

    readonly List<SpriteRendererDefaultState> _sprites = [];
    bool _isGrowing;
    double _grownAt;
    float _shownPart;
    Placed _ownPlace,
        _visualPlace,
        _shadowPlace;
    Vector2 _boxSize;
    float _circleRadius;
    Sprite? _visualSprite;
    Rotator? _rotator;
    Ref<SceneObject> _spawnedVisualObject,
        _moduleVisualInstance;

    /// <summary>
    /// The effect that announced the attack. Modules may let it fly along; whoever takes it off returns it to the pool.
    /// </summary>
    public SceneObject? spawnedVisualObject
    {
        get => _spawnedVisualObject.Now;
        set => _spawnedVisualObject = value;
    }

    /// <summary>Together with the effect that announced it.</summary>
    public void MoveTo(Vector3 place)
    {
        Position = place;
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
        _visualSprite = visual?.Get<Sprite>();
        _rotator = visual?.Get<Rotator>();
        _boxSize = _box?.size ?? default;
        _circleRadius = _circle?.radius ?? 0;
    }

    void RestoreLooks()
    {
        // First, since it gives back a scale of its own.
        if (_rotator is not null)
        {
            _rotator.IsOn = false;
            _rotator.rotationSpeed = default;
        }
        if (animator is not null)
            animator.IsOn = false;
        Object.LocalScale = _ownPlace.Scale;
        Object.LocalAngle = _ownPlace.Angle;
        _visualPlace.GiveBackTo(visual);
        _shadowPlace.GiveBackTo(shadow);
        foreach (SpriteRendererDefaultState sprite in _sprites)
            sprite.GiveBack();
        if (_box is not null)
            _box.size = _boxSize;
        if (_circle is not null)
            _circle.radius = _circleRadius;
    }

    void Dress(in VisualData look)
    {
        DressVisual(look);
        Move(look);
        Vector2 wider = Factor(look.moduleColliderScaleOverride);
        if (_box is not null)
            _box.size = _boxSize * wider;
        if (_circle is not null)
            _circle.radius = _circleRadius * (wider.X + wider.Y) / 2;
        if (look.moduleVisualPrefab is not null)
            _moduleVisualInstance = Pool.GetIn(look.moduleVisualPrefab, visual ?? Object);
        if (shadow is not null)
            shadow.IsOn = look.useShadow;
    }

    void DressVisual(in VisualData look)
    {
        if (visual is not null)
        {
            if (look.disableModuleVisualHeightOffset)
                visual.LocalPosition = default;
            visual.LocalScale = _visualPlace.Scale * Factor(look.childTransformScaleOverride);
        }
        if (_visualSprite is not null)
        {
            _visualSprite.picture = look.moduleSprite;
            _visualSprite.IsOn = look.moduleSprite is not null;
            // It may still stand as another figure did, whose parts were others.
            if (_visualSprite is Figure figure)
                figure.Pose = default;
        }
    }

    /// <summary>Some attacks move by themselves, and others turn.</summary>
    void Move(in VisualData look)
    {
        if (animator is not null && look.animatorController is not null)
        {
            animator.machine = look.animatorController;
            animator.IsOn = true;
            animator.Advance(0);
        }
        else if (visual is not null && look is { moduleSprite: not null, moduleRotationSpeed: not 0 })
        {
            _rotator ??= visual.Add(new Rotator { IsOn = false });
            _rotator.rotationSpeed = new(0, 0, look.moduleRotationSpeed);
            _rotator.IsOn = true;
        }
    }

    /// <summary>
    /// A shot comes out of the hand. At its full size it would lie over the face of whoever throws it.
    /// </summary>
    void BeginToGrow()
    {
        _isGrowing = visual is not null && IsProjectile;
        _grownAt = Clock.Time + GrowSeconds;
        _shownPart = 1;
        if (_isGrowing)
            Grow();
    }

    /// <summary>From the size that it has by now: others make it larger while it grows.</summary>
    void Grow()
    {
        float before = _shownPart;
        _shownPart = float.Lerp(1, SmallestPart, Math.Clamp((float)(_grownAt - Clock.Time) / GrowSeconds, 0, 1));
        visual!.LocalScale *= _shownPart / before; // Only with one does it grow.
        _isGrowing = _shownPart < 1;
    }

    /// <summary>Those that went by themselves may belong to another attack by now.</summary>
    void ReleaseVisuals()
    {
        if (_spawnedVisualObject.Now is { } announced)
            Pool.Return(announced);
        if (_moduleVisualInstance.Now is { } attached)
            Pool.Return(attached);
        _spawnedVisualObject = _moduleVisualInstance = default;
    }

    /// <summary>Files that leave a scale out mean 1.</summary>
    static Vector2 Factor(Vector2 written) => written == default ? Vector2.One : written;

    readonly struct Placed(SceneObject? from)
    {
        readonly Vector2 _position = from?.LocalPosition ?? default;
        readonly bool _isOn = from?.IsOn ?? false;

        public Vector2 Scale { get; } = from?.LocalScale ?? Vector2.One;
        public float Angle { get; } = from?.LocalAngle ?? 0;

        public void GiveBackTo(SceneObject? thing)
        {
            if (thing is { IsAlive: true })
            {
                thing.LocalPosition = _position;
                thing.LocalScale = Scale;
                thing.LocalAngle = Angle;
                thing.IsOn = _isOn;
            }
        }
    }
}
