using Engine;

/// <summary>A visual effect. Its number is one of the enumeration that belongs to its category.</summary>
[Folder("effects/catalog", Many = true)]
public sealed class Effect : ContentRecord, IPoolableData
{
    public required EffectCategory category;
    public required int effectID;
    public required Template effectPrefab;

    public int PoolID => effectID;
    public Template? PoolPrefab => effectPrefab;
}
