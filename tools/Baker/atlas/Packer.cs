/// <summary>Finds places for rectangles on as few pages as it can: each goes as low as possible on the skyline of those before.</summary>
sealed class Packer(int size)
{
    /// <summary>
    /// The steps of each page run from left to right without gaps and together span 0 to size. Y is
    /// the first free line over a step.
    /// </summary>
    readonly List<List<(int X, int Width, int Y)>> _pages = [];

    public int Pages => _pages.Count;

    /// <summary>The lowest free line of a page.</summary>
    public int Used(int page) => _pages[page].Max(step => step.Y);

    /// <summary>Works best when the highest come first.</summary>
    public (int Page, int X, int Y) Place(int width, int height)
    {
        if (width > size || height > size) throw new FormatException($"A piece of {width} x {height} is larger than a page.");
        for (int page = 0; ; page++)
        {
            if (page == _pages.Count) _pages.Add([(0, size, 0)]);
            // A page without room stays in the list, as a smaller rectangle may still fit there.
            // The size check above makes a fresh page fit, so the loop ends.
            if (Lowest(_pages[page], width, height) is not { } place) continue;
            Cover(_pages[page], place.X, width, place.Y + height);
            return (page, place.X, place.Y);
        }
    }

    (int X, int Y)? Lowest(List<(int X, int Width, int Y)> skyline, int width, int height)
    {
        (int X, int Y)? best = null;
        for (int i = 0; i < skyline.Count; i++)
        {
            (int x, _, int y) = skyline[i];
            if (x + width > size) break;
            for (int j = i; j < skyline.Count && skyline[j].X < x + width; j++) y = Math.Max(y, skyline[j].Y);
            if (y + height <= size && (best is null || y < best.Value.Y)) best = (x, y);
        }
        return best;
    }

    static void Cover(List<(int X, int Width, int Y)> skyline, int x, int width, int y)
    {
        int at = skyline.FindIndex(step => step.X == x);
        int end = x + width, next = at;
        while (next < skyline.Count && skyline[next].X + skyline[next].Width <= end) next++;
        // A step that sticks out on the right keeps its rest: covering 0 to 6 turns (4, 6, 1) into
        // (6, 4, 1).
        if (next < skyline.Count && skyline[next].X < end)
        {
            (int oldX, int oldWidth, int oldY) = skyline[next];
            skyline[next] = (end, oldX + oldWidth - end, oldY);
        }
        skyline.RemoveRange(at, next - at);
        skyline.Insert(at, (x, width, y));
    }
}
