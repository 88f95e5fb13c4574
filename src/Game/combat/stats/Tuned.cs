/// <summary>
/// Numbers that several sources change, each in its own name. With each change all are counted anew from their
/// defaults, so whoever ends takes back exactly what he gave, whatever the others did meanwhile.
/// </summary>
public sealed class Tuned<T>
    where T : class, new()
{
    readonly List<(object Source, Action<T> Change)> _changes = [];

    /// <summary>What counts now. Only to be read; a change of the object itself is lost with the next source.</summary>
    public T Now { get; private set; } = new();

    /// <param name="change">In place of what the source had changed before. It is called again and again.</param>
    public void Set(object source, Action<T> change)
    {
        int known = _changes.FindIndex(one => StatModifier.AreSame(one.Source, source));
        if (known < 0)
            _changes.Add((source, change));
        else
            _changes[known] = (source, change);
        Recount();
    }

    public void Remove(object source)
    {
        if (_changes.RemoveAll(one => StatModifier.AreSame(one.Source, source)) > 0)
            Recount();
    }

    public void Clear()
    {
        _changes.Clear();
        Recount();
    }

    void Recount()
    {
        var next = new T();
        foreach ((_, Action<T> change) in _changes)
            change(next);
        Now = next;
    }
}
