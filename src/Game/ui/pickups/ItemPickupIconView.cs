using System.Numerics;
using Engine;

/// <summary>An icon that pops up over its target, rises a little and fades. It follows the target.</summary>
public sealed class ItemPickupIconView : Component
{
    public required Sprite icon;

    ItemPickupMotion _motion;
    Ref<SceneObject> _followTarget;
    float _yOffset;
    double _start;

    public void Play(Picture itemIcon, SceneObject targetTransform, float headOffset, ItemPickupMotion motion)
    {
        icon.picture = itemIcon;
        _motion = motion;
        _followTarget = targetTransform;
        _yOffset = headOffset;
        _start = Clock.Time;
        Show(0);
    }

    protected override void LateUpdate()
    {
        if (Clock.IsOver(_start + PopMotion.Seconds(_motion.PopDuration, _motion.MoveDuration, _motion.FadeDuration)))
            ItemPickupIconManager.Release(this);
        else
            Show((float)(Clock.Time - _start));
    }

    protected override void Disabled()
    {
        // If something else than the pool has switched it off, it must still return there.
        if (Object.Get<PoolKeyHolder>() is { IsIdle: false })
            ItemPickupIconManager.Release(this);
    }

    void Show(float seconds)
    {
        float after = seconds - _motion.PopDuration;
        Object.LocalScale = new(_motion.StartScale * PopMotion.Scale(seconds, _motion.PopDuration, _motion.PopScale));
        icon.tint = Color.White.WithAlpha(PopMotion.Alpha(after, _motion.MoveDuration, _motion.FadeDuration));
        // When the target is gone, the icon stays where it was.
        if (_followTarget.Now is { } target)
            Object.Position =
                target.Position
                + new Vector2(
                    0,
                    _yOffset + _motion.MoveHeight * Ease.OutCubic.At(PopMotion.Part(after, _motion.MoveDuration))
                );
    }
}
