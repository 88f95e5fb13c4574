using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Finds out who meets whom, once in each step. Contacts are for hits and pick-ups; movement is on the grid.
/// </summary>
public sealed class Contacts(Game game)
{
    record struct Pair(Shape A, Shape B, int NumberA, int NumberB, long SeenIn);

    readonly List<string> _layers = ["Default"];

    // For each layer a bit for every layer that it meets.
    readonly uint[] _meets = [.. Enumerable.Repeat(uint.MaxValue, 32)];
    readonly List<Shape> _shapes = [];
    readonly List<SightBlocker> _blockers = [];
    readonly Dictionary<long, Pair> _pairs = [];
    readonly List<long> _over = [];
    readonly List<Pair> _new = [];

    // The area of a query. Made once, so that asking leaves no garbage.
    readonly BoxShape _box = new();
    readonly CircleShape _circle = new();
    int _nextNumber;

    /// <summary>
    /// The number of a layer; a new name gets the next of 32. All layers meet except those that were kept apart.
    /// </summary>
    internal int LayerOf(string name)
    {
        int number = _layers.IndexOf(name);
        if (number >= 0)
            return number;
        if (_layers.Count == _meets.Length)
            throw new InvalidOperationException($"There is no room for another contact layer \"{name}\".");
        _layers.Add(name);
        return _layers.Count - 1;
    }

    public void KeepApart(string layer, string other)
    {
        int a = LayerOf(layer),
            b = LayerOf(other);
        _meets[a] &= ~(1u << b);
        _meets[b] &= ~(1u << a);
    }

    /// <summary>The layers as a mask for queries.</summary>
    public uint MaskOf(params ReadOnlySpan<string> layers)
    {
        uint mask = 0;
        foreach (string layer in layers)
            mask |= 1u << LayerOf(layer);
        return mask;
    }

    /// <summary>Adds all active shapes in a turned box to the caller's list.</summary>
    public void InBox(Vector2 middle, Vector2 size, float angle, uint mask, List<Shape> into)
    {
        (float sin, float cos) = MathF.SinCos(angle * MathF.PI / 180);
        _box.SetWorld(middle, new Vector2(cos, sin) * size.X / 2, new Vector2(-sin, cos) * size.Y / 2);
        Query(_box, mask, into);
    }

    public void InCircle(Vector2 middle, float radius, uint mask, List<Shape> into)
    {
        _circle.SetWorld(middle, radius);
        Query(_circle, mask, into);
    }

    public Vector2 ClosestPoint(Shape shape, Vector2 to)
    {
        shape.Place();
        return Overlap.Closest(shape, to);
    }

    /// <summary>
    /// Whether a blocker stands between two points. Those that belong to the objects at the two ends don't count. Cheap
    /// enough to be asked many times in each step.
    /// </summary>
    public bool IsSightBlocked(Vector2 from, Vector2 to, SceneObject? atFrom = null, SceneObject? atTo = null)
    {
        foreach (SightBlocker blocker in _blockers)
            if (blocker.Blocks(from, to) && !blocker.Object.IsIn(atFrom) && !blocker.Object.IsIn(atTo))
                return true;
        return false;
    }

    internal void Add(Shape shape)
    {
        shape.Number = _nextNumber++;
        _shapes.Add(shape);
    }

    internal void Remove(Shape shape) => _shapes.Remove(shape);

    internal void Add(SightBlocker blocker) => _blockers.Add(blocker);

    internal void Remove(SightBlocker blocker) => _blockers.Remove(blocker);

    internal void Step()
    {
        long step = game.Clock.Step;
        foreach (Shape shape in _shapes)
            if (!shape.isStill)
                shape.Place();
        SortFromLeft();
        FindPairs(step);
        EndOldPairs(step);
        BeginNewPairs();
    }

    /// <summary>Marks the known pairs that still touch, and lists the new ones.</summary>
    void FindPairs(long step)
    {
        _new.Clear();
        for (int i = 0; i < _shapes.Count; i++)
        {
            Shape a = _shapes[i];
            uint meets = _meets[a.LayerNumber];
            for (int j = i + 1; j < _shapes.Count && _shapes[j].Least.X < a.Most.X; j++)
            {
                Shape b = _shapes[j];
                if ((meets >> b.LayerNumber & 1) == 0 || !Overlap.Of(a, b) || a.Object == b.Object)
                    continue;
                ref Pair known = ref CollectionsMarshal.GetValueRefOrNullRef(_pairs, KeyOf(a, b));
                if (Unsafe.IsNullRef(ref known))
                    _new.Add(new Pair(a, b, a.Number, b.Number, step));
                else
                    known.SeenIn = step;
            }
        }
    }

    /// <summary>
    /// A listener may switch off any shape. One that is gone when its turn comes hears of nobody, and nobody hears of
    /// it.
    /// </summary>
    void BeginNewPairs()
    {
        foreach (Pair pair in _new)
        {
            (Shape a, Shape b) = (pair.A, pair.B);
            if (!IsThere(a, pair.NumberA) || !IsThere(b, pair.NumberB))
                continue;
            _pairs[KeyOf(a, b)] = pair;
            a.Begin(b);
            // B hears of A also when A has just switched itself off. Otherwise it would depend on their places in the
            // list who hears of whom.
            if (IsThere(b, pair.NumberB))
                b.Begin(a);
        }
    }

    /// <summary>Whether the shape has stayed switched on since it had this number.</summary>
    static bool IsThere(Shape shape, int number) => shape.IsActive && shape.Number == number;

    static long KeyOf(Shape a, Shape b) =>
        (long)Math.Min(a.Number, b.Number) << 32 | (uint)Math.Max(a.Number, b.Number);

    void EndOldPairs(long step)
    {
        _over.Clear();
        foreach ((long key, Pair pair) in _pairs)
            if (pair.SeenIn != step)
                _over.Add(key);
        foreach (long key in _over)
        {
            _pairs.Remove(key, out Pair pair);
            if (IsThere(pair.A, pair.NumberA))
                pair.A.End(pair.B);
            if (IsThere(pair.B, pair.NumberB))
                pair.B.End(pair.A);
        }
    }

    /// <summary>
    /// Orders the shapes by their left edges, so that each must only be compared with those that begin before it ends.
    /// Little moves from one step to the next, so the old order is nearly right.
    /// </summary>
    void SortFromLeft()
    {
        for (int i = 1; i < _shapes.Count; i++)
        {
            Shape shape = _shapes[i];
            int place = i;
            while (place > 0 && _shapes[place - 1].Least.X > shape.Least.X)
            {
                _shapes[place] = _shapes[place - 1];
                place--;
            }
            _shapes[place] = shape;
        }
    }

    void Query(Shape area, uint mask, List<Shape> into)
    {
        foreach (Shape shape in _shapes)
        {
            if ((mask >> shape.LayerNumber & 1) == 0)
                continue;
            shape.Place();
            if (Overlap.Of(area, shape))
                into.Add(shape);
        }
    }
}
