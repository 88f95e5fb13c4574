using Engine;

/// <summary>A visual effect. Its number is one of the enumeration that belongs to its catalog.</summary>
public sealed class Effect : IPoolableData
{
    public required int effectID;
    public required Template effectPrefab;

    public int PoolID => effectID;
    public Template? PoolPrefab => effectPrefab;
}
