using System.Numerics;
using Engine;

/// <summary>Stays where somebody is, for as long as that life lasts.</summary>
public class FollowingMark : Component
{
    /// <summary>The mark goes along with its target. Without this it stays where the target was.</summary>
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
