using Engine;

/// <summary>
/// Tells the player why the hero doesn't get to where he was sent, and remembers what bars the way: a second click
/// means that the hero shall break it.
/// </summary>
sealed class Barrier
{
    Ref<GridFeature> _thing;

    /// <summary>The cell to which the barred way led.</summary>
    Grid? _goal;

    /// <summary>The cell of what bars the way; null for nothing.</summary>
    public Grid? Cell => _thing.Now?.ThisGrid;

    /// <summary>Call it when the player sends the hero somewhere.</summary>
    public void ForgetUnlessBefore(Grid? goal)
    {
        if (goal != _goal)
            (_thing, _goal) = (default, null);
    }

    /// <summary>
    /// Shows a message over the goal if no way leads there, or over what stands before the hero if he can break it. A
    /// wall needs no words, and neither does a foe, who may still come nearer.
    /// </summary>
    /// <param name="next">The next cell of the way; null if there is none.</param>
    public void Tell(Grid? next, Grid goal, bool isHunt)
    {
        if (next?.GridEntity is GridFeature bar)
        {
            (_thing, _goal) = (bar, goal);
            Tell("UI_Way_Barred", next);
        }
        else if (
            next is null
            && !isHunt
            && (SeenThings.LookOf(goal) ?? goal.GridEntity?.Object.GetInChildren<Sprite>()) is { IsActive: true }
        )
            Tell("UI_No_Way", goal);
    }

    static void Tell(string words, Grid over) =>
        InGameMessageManager.Instance.ShowLocalizedMessage(words, over.vector3Pos, InGameMessageManager.Warning);
}
