/// <summary>
/// The light on its way over the board: round it and through the middle, past whatever is gone. Once the prize is known it slows down
/// and stops there.
/// </summary>
/// <param name="way">The places that it visits, in its order.</param>
sealed class PrizeLight(IReadOnlyList<int> way, double startedAt)
{
    int _next;

    /// <summary>Null before the first step.</summary>
    public int? Place { get; private set; }
    public double StartedAt => startedAt;

    /// <summary>Null where nothing is left to visit.</summary>
    public int? Move() => way.Count == 0 ? null : Place = way[_next++ % way.Count];

    /// <summary>The last places before it, and itself.</summary>
    public int[] EndAt(int target, int steps)
    {
        // What a repeated draw tells may be gone already.
        List<int> visited = way.Contains(target) ? [.. way] : [.. way, target];
        int end = visited.IndexOf(target) + visited.Count * steps;
        return [.. Enumerable.Range(1, Math.Max(1, steps)).Select(step => visited[(end - Math.Max(1, steps) + step) % visited.Count])];
    }

    /// <summary>Each longer than the one before by the same factor.</summary>
    public static float[] Delays(float first, float last, int steps)
    {
        (first, steps) = (Math.Max(0.01f, first), Math.Max(1, steps));
        last = Math.Max(first, last);
        return [.. Enumerable.Range(0, steps).Select(step => steps == 1 ? last : first * MathF.Pow(last / first, step / (steps - 1f)))];
    }
}
