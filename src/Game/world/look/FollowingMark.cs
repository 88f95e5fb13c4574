using System.Numerics;
using Engine;

/// <summary>Stays with its target for as long as that one lives.</summary>
public class FollowingMark : Component
{
    /// <summary>The mark disappears together with its target. Otherwise it stays where the target was last.</summary>
    public bool goesWithTarget;

    /// <summary>Where the mark waits while its target has vanished, since nothing may hang there alone.</summary>
    static readonly Vector2 _outOfSight = new(0, 10_000);

    Ref<SceneObject> _target;
    Enemy? _foe;
    Vector2 _offset;
    bool _isFollowing;

    public void BeginFollow(SceneObject target, Vector2 offset = default)
    {
        _target = target;
        _foe = target.Get<Enemy>();
        _offset = offset;
        _isFollowing = true;
        Object.Position = target.Position + offset;
    }

    public void StopFollow() => (_target, _isFollowing) = (default, false);

    protected override void LateUpdate()
    {
        if (!_isFollowing)
            return;
        if (_target.Now is { } target)
            Object.Position = _foe is { IsVanished: true } ? _outOfSight : target.Position + _offset;
        else
        {
            StopFollow();
            if (goesWithTarget)
                Pool.Return(Object);
        }
    }

    protected override void Disabled() => StopFollow();
}
