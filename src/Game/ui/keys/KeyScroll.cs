using System.Numerics;
using Engine;

/// <summary>
/// Scrolls a list in which keys have led the frame of <see cref="KeyCursor"/> to the last row that is seen. New rows
/// are there only in the next step, so the frame looks for its next element then, and the list may scroll on.
/// </summary>
sealed class KeyScroll
{
    const float LeastWay = 120;

    /// <summary>After so many steps without anything to press, the frame leaves the list.</summary>
    const int MostSteps = 12;

    int _steps;

    /// <summary>How far the list was scrolled since the key was pressed.</summary>
    Vector2 _moved;

    /// <summary>The direction in which keys are scrolling a list; null when they aren't.</summary>
    public Vector2? Way { get; private set; }

    /// <summary>Whether the list was scrolled since then, and nothing to press was found.</summary>
    public bool HasSearched => _moved.Length() > 1;

    /// <summary>
    /// Whether it has gone back to where it was, since nothing at all came. The player would see an empty list when the
    /// frame has left it.
    /// </summary>
    public bool IsBack { get; private set; }

    public void Stop() => (Way, _steps, _moved, IsBack) = (null, 0, Vector2.Zero, false);

    /// <summary>False at the end of the list.</summary>
    /// <param name="place">Where the frame lies. It moves with the list, and leaves it from where it was.</param>
    public bool TryGoOn(ScrollView list, Vector2 way, FramePlace place)
    {
        if (IsBack)
            return false;
        if (_steps == MostSteps)
            return TryGoBack(list, way, place);
        _steps++;
        Vector2 before = list.content.Shift,
            on = -way * Vector2.Max(place.Area.Size, new(LeastWay));
        list.MoveTo(before + (list.horizontal ? new Vector2(on.X, 0) : new(0, on.Y)));
        Vector2 moved = list.content.Shift - before;
        place.Scroll(moved);
        _moved += moved;
        if (moved.Length() <= 1)
            return TryGoBack(list, way, place);
        Way = way;
        return true;
    }

    /// <summary>Whether the list shows no word, as behind the last piece of a bag.</summary>
    public static bool IsBlank(ScrollView list)
    {
        Area view = list.Object.Need<Box>().AreaOnCanvas;
        var texts = new List<Text>();
        list.Object.GetAllInChildren(texts);
        return !texts.Exists(text => text.Value.Length > 0 && text.Object.Need<Box>().AreaOnCanvas.Touches(view));
    }

    /// <summary>False when the list stays, since there is something to see.</summary>
    bool TryGoBack(ScrollView list, Vector2 way, FramePlace place)
    {
        place.Scroll(-_moved);
        if (!HasSearched || !IsBlank(list))
            return false;
        list.MoveTo(list.content.Shift - _moved);
        // Its rows come back in the next step.
        (Way, IsBack) = (way, true);
        return true;
    }
}
