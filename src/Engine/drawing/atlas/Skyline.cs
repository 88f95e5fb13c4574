namespace Engine;

/// <summary>
/// Finds places for rectangles on a square page: each goes as low as possible on the skyline of those before. Works
/// best when the highest come first.
/// </summary>
public sealed class Skyline(int size)
{
    readonly List<(int X, int Width, int Y)> _steps = [(0, size, 0)];

    /// <summary>Null when there is no room left for it.</summary>
    public (int X, int Y)? Place(int width, int height)
    {
        (int X, int Y)? best = null;
        for (int i = 0; i < _steps.Count; i++)
        {
            (int x, _, int y) = _steps[i];
            if (x + width > size)
                break;
            for (int j = i; j < _steps.Count && _steps[j].X < x + width; j++)
                y = Math.Max(y, _steps[j].Y);
            if (y + height <= size && (best is null || y < best.Value.Y))
                best = (x, y);
        }
        if (best is { } place)
            Cover(place.X, width, place.Y + height);
        return best;
    }

    /// <summary>Raises the skyline to the upper edge of a new rectangle.</summary>
    void Cover(int x, int width, int y)
    {
        int at = _steps.FindIndex(step => step.X == x);
        int end = x + width,
            next = at;
        while (next < _steps.Count && _steps[next].X + _steps[next].Width <= end)
            next++;
        if (next < _steps.Count && _steps[next].X < end)
        {
            (int oldX, int oldWidth, int oldY) = _steps[next];
            _steps[next] = (end, oldX + oldWidth - end, oldY);
        }
        _steps.RemoveRange(at, next - at);
        _steps.Insert(at, (x, width, y));
    }
}
