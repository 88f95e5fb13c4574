using System.Numerics;
using Engine;

/// <summary>Stays where somebody is, for as long as that life lasts. Then it stays where it was.</summary>
public class FollowingMark : Component
{
    Ref<SceneObject> _target;
    Vector2 _offset;

    public void BeginFollow(SceneObject? target, Vector2 offset = default)
    {
        (_target, _offset) = (target, offset);
        LateUpdate();
    }

    public void StopFollow() => _target = default;

    protected override void LateUpdate()
    {
        if (_target.Now is { } target) Object.Position = target.Position + _offset;
    }

    protected override void Disabled() => StopFollow();
}
