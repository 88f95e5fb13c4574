using Engine;

/// <summary>A record whose things come from the pool.</summary>
public interface IPoolableData
{
    /// <summary>Its number in its own catalog.</summary>
    int PoolID { get; }
    Template? PoolPrefab { get; }
}
