using Engine;

/// <summary>Goes with an enemy as long as that life of it lasts. It is no part of the body, which the next enemy gets.</summary>
public sealed class MarkOnFoe : Component
{
    Ref<Enemy> _foe;

    /// <summary>Null as soon as the mark is gone.</summary>
    public static Ref<SceneObject> Put(SceneObject? mark, Enemy foe)
    {
        if (mark?.Get<MarkOnFoe>() is { } own) own._foe = foe;
        return mark;
    }

    protected override void LateUpdate()
    {
        if (_foe.Now is { IsDie: false, Object.IsActive: true } foe) Object.Position = foe.Object.Position;
        else Pool.Return(Object);
    }

    protected override void Disabled() => _foe = default;
}
