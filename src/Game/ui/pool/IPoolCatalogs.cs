using Engine;

/// <summary>What the catalogs tell the pool.</summary>
public interface IPoolCatalogs
{
    IEnumerable<Template> Items { get; }
    IEnumerable<Template> Effects { get; }

    /// <summary>Heroes and enemies.</summary>
    IEnumerable<Template> Characters { get; }

    /// <param name="category">Only effects have one.</param>
    T? Find<T>(int id, EffectCategory? category)
        where T : class, IPoolableData;
}
