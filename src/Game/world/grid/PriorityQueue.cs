/// <summary>
/// Returns the item with the smallest priority first. The order of equal priorities must not change either, since it
/// decides which of several equally long paths is taken.
/// </summary>
public sealed class PriorityQueue<T>
{
    readonly List<(T Item, int Priority)> _heap = [];

    public int Count => _heap.Count;

    public void Enqueue(T item, int priority)
    {
        int at = _heap.Count;
        _heap.Add((item, priority));
        for (int above = (at - 1) / 2; at > 0 && priority < _heap[above].Priority; above = (at - 1) / 2)
        {
            _heap[at] = _heap[above];
            at = above;
        }
        _heap[at] = (item, priority);
    }

    public T Dequeue()
    {
        T first = Peek();
        int last = _heap.Count - 1,
            at = 0;
        (T Item, int Priority) moved = _heap[last];
        _heap.RemoveAt(last);
        if (last == 0)
            return first;
        for (int below = 1; below < last; below = 2 * at + 1)
        {
            if (below + 1 < last && _heap[below + 1].Priority < _heap[below].Priority)
                below++;
            if (moved.Priority <= _heap[below].Priority)
                break;
            _heap[at] = _heap[below];
            at = below;
        }
        _heap[at] = moved;
        return first;
    }

    public T Peek() => _heap.Count > 0 ? _heap[0].Item : throw new InvalidOperationException("Queue is empty");

    public void Clear() => _heap.Clear();
}
