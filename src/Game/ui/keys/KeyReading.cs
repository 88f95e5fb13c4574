using System.Numerics;
using Engine;

/// <summary>
/// Scrolls lists that are only read. Nothing in them could get the frame of <see cref="KeyCursor"/>, so a key scrolls
/// them on its way past them, and only then leads the frame on.
/// </summary>
sealed class KeyReading
{
    /// <summary>What stood at the end of the page is still seen on the next one.</summary>
    const float PageOfView = 0.6f;

    readonly List<ScrollView> _lists = [];

    /// <summary>False when there is nothing to read that way before the next element.</summary>
    /// <param name="reach">All elements that could get the frame.</param>
    public bool TryGoOn(in KeyStep step, Touchable? next, ElementsInReach reach)
    {
        if (step.At.Object.GetInParents<PopupUI>() is not { } screen)
            return false;
        _lists.Clear();
        screen.Object.GetAllInChildren(_lists);
        foreach (ScrollView list in _lists)
            if (
                GoesOn(list, step.Way)
                && (IsBack(step.Way) || !KeyScroll.IsBlank(list))
                && LiesBefore(next, list, step)
                && IsSeen(list)
                && !reach.All.Any(element => element.Object.IsIn(list.Object))
            )
            {
                list.MoveTo(list.content.Shift - step.Way * PageOfView * list.Object.Need<Box>().Size);
                return true;
            }
        return false;
    }

    static bool IsBack(Vector2 way) => way.X < 0 || way.Y > 0;

    static bool GoesOn(ScrollView list, Vector2 way)
    {
        const float Rest = 1;
        Vector2 shift = list.content.Shift,
            range = list.Range;
        return list.horizontal
            ? way.X != 0 && (way.X > 0 ? range.X + shift.X : -shift.X) > Rest
            : way.Y != 0 && (way.Y < 0 ? range.Y - shift.Y : shift.Y) > Rest;
    }

    /// <summary>Where no further element lies that way, the key has nothing else to do than to scroll.</summary>
    static bool LiesBefore(Touchable? next, ScrollView list, KeyStep step)
    {
        if (next is null)
            return true;
        Area view = list.Object.Need<Box>().AreaOnCanvas;
        float toList = AheadOf(view) - MathF.Abs(Vector2.Dot(view.Size, step.Way)) / 2;
        return toList >= 0 && toList < AheadOf(ElementsInReach.AreaOf(next));

        float AheadOf(Area area) => Vector2.Dot(area.Middle - step.From.Middle, step.Way);
    }

    static bool IsSeen(ScrollView list)
    {
        Area view = list.Object.Need<Box>().AreaOnCanvas;
        foreach (float height in (ReadOnlySpan<float>)[0.5f, 0.25f, 0.75f])
            if (
                Game.Current.Screens.Under(view.Least + view.Size * new Vector2(0.5f, height))?.IsIn(list.Object)
                == true
            )
                return true;
        return false;
    }
}
