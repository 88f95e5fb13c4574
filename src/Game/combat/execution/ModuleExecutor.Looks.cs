using System.Numerics;
using Engine;

/// <summary>The looks of an executor. Each attack dresses it anew, and finds it as its template made it.</summary>
public partial class ModuleExecutor
{
    public required SceneObject visual,
        shadow;

    /// <summary>The animator of the visual, for attacks that move by themselves.</summary>
    public required Animator animator;

    const float GrowSeconds = 0.07f,
        SmallestPart = 0.3f;

    readonly List<SpriteRendererDefaultState> _sprites = [];
    bool _isGrowing;
    double _grownAt;
    float _shownPart;
    Placed _ownPlace,
        _visualPlace,
        _shadowPlace;
    float _radius;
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

    Figure Body => visual.Need<Figure>();

    /// <summary>Moves the executor, and with it the effect that announced the attack.</summary>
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
        _radius = Trigger.radius;
    }

    void RestoreLooks()
    {
        // The rotator first, since it gives back a scale of its own.
        if (_rotator is not null)
        {
            _rotator.IsOn = false;
            _rotator.rotationSpeed = default;
        }
        animator.IsOn = false;
        Object.LocalScale = _ownPlace.Scale;
        Object.LocalAngle = _ownPlace.Angle;
        _visualPlace.GiveBackTo(visual);
        _shadowPlace.GiveBackTo(shadow);
        foreach (SpriteRendererDefaultState sprite in _sprites)
            sprite.GiveBack();
        Trigger.radius = _radius;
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
        // The figure may still stand as that of the last attack did, whose parts were others.
        Body.Pose = default;
    }

    /// <summary>Some attacks move by themselves, and others turn.</summary>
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
    /// A shot comes out of the hand. At its full size it would lie over the face of whoever throws it.
    /// </summary>
    void BeginToGrow()
    {
        _isGrowing = IsProjectile;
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
        visual.LocalScale *= _shownPart / before;
        _isGrowing = _shownPart < 1;
    }

    void ReleaseVisuals()
    {
        Pool.Return(_spawnedVisualObject.Now);
        Pool.Return(_moduleVisualInstance.Now);
        _spawnedVisualObject = _moduleVisualInstance = default;
    }

    /// <summary>Files that leave a scale out mean 1.</summary>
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
