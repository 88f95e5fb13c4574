using System.Numerics;
using Engine;

/// <summary>Stays with its target for as long as that one lives.</summary>
public class FollowingMark : Component
{
    /// <summary>The mark disappears together with its target. Otherwise it stays where the target was last.</summary>
    public bool goesWithTarget;

    Ref<SceneObject> _target;
    Vector2 _offset;
    bool _isFollowing;

    public void BeginFollow(SceneObject target, Vector2 offset = default)
    {
        _target = target;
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
            Object.Position = target.Position + _offset;
        else
        {
            StopFollow();
            if (goesWithTarget)
                Pool.Return(Object);
        }
    }

    protected override void Disabled() => StopFollow();
}
