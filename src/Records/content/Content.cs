using System.Collections.Concurrent;

/// <summary>
/// All that the content files hold, by class and name. The game must not start while there are mistakes.
/// </summary>
public sealed class Content
{
    readonly Dictionary<Type, Dictionary<string, object>> _named = [];
    readonly IReadOnlyDictionary<Type, Func<string, object?>> _elsewhere;
    readonly ConcurrentDictionary<Type, object> _own = [];

    internal Content(
        string folder,
        IEnumerable<Type> records,
        IEnumerable<IContentFormat> formats,
        IReadOnlyDictionary<Type, Func<string, object?>> elsewhere
    )
    {
        (Folder, _elsewhere) = (folder, elsewhere);
        foreach (Type type in records)
            _named[type] = [];
        foreach (IContentFormat format in formats)
            _named[format.Type] = [];
    }

    /// <summary>Where its files lie.</summary>
    public string Folder { get; }

    /// <summary>Texts by language and key. A language is added when it is first asked for.</summary>
    internal ConcurrentDictionary<string, IReadOnlyDictionary<string, string>> Said { get; } = [];

    /// <summary>Sorted by file and line.</summary>
    public IReadOnlyList<ContentMistake> Mistakes { get; internal set; } = [];

    /// <summary>What looks odd. It goes into the log when the game starts.</summary>
    public IReadOnlyList<ContentMistake> Warnings { get; internal set; } = [];

    /// <summary>
    /// The one of that name. A missing one is a mistake of the caller; names from saves go through
    /// <see cref="Find{T}"/>.
    /// </summary>
    public T Get<T>(string name)
        where T : class =>
        Find<T>(name) ?? throw new KeyNotFoundException($"The content has no {typeof(T).Name} \"{name}\".");

    public T? Find<T>(string name)
        where T : class => Find(typeof(T), name) as T;

    /// <summary>In the order of their files, and of their places in them.</summary>
    public IEnumerable<T> All<T>()
        where T : class => ListOf(typeof(T)).Values.OfType<T>();

    /// <summary>
    /// Something that is worked out from the content, made once and then kept. So it doesn't follow files that change
    /// later.
    /// </summary>
    public T Own<T>(Func<Content, T> make)
        where T : class => (T)_own.GetOrAdd(typeof(T), _ => make(this));

    internal object? Find(Type type, string name) =>
        _elsewhere.TryGetValue(type, out Func<string, object?>? find)
            ? find(name)
            : ListOf(type).GetValueOrDefault(name);

    /// <summary>Whether a field of this type is written as a name.</summary>
    internal bool HasNames(Type type) => _elsewhere.ContainsKey(type) || Of(type) is not null;

    /// <summary>The named things of a class, which must have files of its own.</summary>
    internal Dictionary<string, object> ListOf(Type type) =>
        Of(type) ?? throw new InvalidOperationException($"{type.Name} has no files.");

    /// <summary>The named things of a class; null for a class without files of its own.</summary>
    internal Dictionary<string, object>? Of(Type type)
    {
        for (Type? at = type; at is not null; at = at.BaseType)
            if (_named.TryGetValue(at, out Dictionary<string, object>? found))
                return found;
        return null;
    }
}
