using Engine;

/// <summary>A record of something that comes from the pool.</summary>
public interface IPoolableData
{
    /// <summary>The number of the record in its catalog.</summary>
    int PoolID { get; }
    Template? PoolPrefab { get; }
}
