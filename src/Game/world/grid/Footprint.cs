/// <summary>
/// The places of the cells that something of that size covers, column by column from below. An even size reaches one
/// cell further to the right and up than to the left and down. Going through them allocates nothing.
/// </summary>
public readonly struct Footprint(Vector2Int middle, Vector2Int size)
{
    readonly Vector2Int _least = middle + new Vector2Int((1 - size.x) / 2, (1 - size.y) / 2),
        _most = middle + new Vector2Int(size.x / 2, size.y / 2);

    public bool Contains(Vector2Int place) =>
        place.x >= _least.x && place.y >= _least.y && place.x <= _most.x && place.y <= _most.y;

    public Enumerator GetEnumerator() => new(_least, _most);

    public struct Enumerator(Vector2Int least, Vector2Int most)
    {
        public Vector2Int Current { get; private set; } = new(least.x, least.y - 1);

        public bool MoveNext()
        {
            Current = Current.y < most.y ? new(Current.x, Current.y + 1) : new(Current.x + 1, least.y);
            return Current.x <= most.x;
        }
    }
}
