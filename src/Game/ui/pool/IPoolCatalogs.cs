using Engine;

/// <summary>Tells the pool which templates there are, and finds them by their numbers.</summary>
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
