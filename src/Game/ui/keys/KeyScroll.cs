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

    /// <summary>The direction in which keys are scrolling a list; null when they aren't.</summary>
    public Vector2? Way { get; private set; }

    public void Stop() => (Way, _steps) = (null, 0);

    /// <summary>False at the end of the list.</summary>
    /// <param name="place">Where the frame lies. It moves with the list.</param>
    public bool TryGoOn(ScrollView list, Vector2 way, FramePlace place)
    {
        if (_steps == MostSteps)
            return false;
        _steps++;
        Vector2 before = list.content.Shift,
            on = -way * Vector2.Max(place.Area.Size, new(LeastWay));
        list.MoveTo(before + (list.horizontal ? new Vector2(on.X, 0) : new(0, on.Y)));
        Vector2 moved = list.content.Shift - before;
        place.Scroll(moved);
        if (moved.Length() <= 1)
            return false;
        Way = way;
        return true;
    }
}
