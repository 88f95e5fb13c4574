using System.Collections;

/// <summary>
/// The tags of a blessing. They keep the order in which they came, also after one was removed: the first one gives the
/// blessing its colour and sign.
/// </summary>
public sealed class TagSet : ICollection<BlessTag>
{
    readonly List<BlessTag> _tags = [];

    public int Count => _tags.Count;
    public bool IsReadOnly => false;

    public bool Contains(BlessTag tag) => _tags.Contains(tag);

    public void Add(BlessTag tag)
    {
        if (!Contains(tag))
            _tags.Add(tag);
    }

    public void AddRange(IEnumerable<BlessTag> tags)
    {
        foreach (BlessTag tag in tags)
            Add(tag);
    }

    public bool Remove(BlessTag tag) => _tags.Remove(tag);

    public void RemoveAll(Predicate<BlessTag> unwanted) => _tags.RemoveAll(unwanted);

    public void Clear() => _tags.Clear();

    public void CopyTo(BlessTag[] array, int arrayIndex) => _tags.CopyTo(array, arrayIndex);

    public List<BlessTag>.Enumerator GetEnumerator() => _tags.GetEnumerator();

    IEnumerator<BlessTag> IEnumerable<BlessTag>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
