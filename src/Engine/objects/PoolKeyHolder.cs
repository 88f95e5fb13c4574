namespace Engine;

/// <summary>Marks an object as one of the pool's, and says which template it is a copy of.</summary>
public sealed class PoolKeyHolder : Component
{
    internal PoolKeyHolder(Template template, TemplateCopy copy, Pool.Shelf shelf) =>
        (PrefabKey, Copy, Shelf) = (template, copy, shelf);

    public Template PrefabKey { get; }

    /// <summary>Waits in the pool for its next life.</summary>
    public bool IsIdle { get; internal set; }

    internal TemplateCopy Copy { get; }
    internal Pool.Shelf Shelf { get; set; }

    protected override void Destroyed() => Game.Pool.Forget(this);
}
