using Engine;

/// <summary>
/// Tells the player why the hero doesn't get to where he was sent, and remembers what bars the way: a second click
/// means that he shall break it.
/// </summary>
sealed class Barrier
{
    Ref<GridFeature> _thing;

    /// <summary>Where it stands or has stood.</summary>
    Grid? _cell;

    /// <summary>The errand on which the hero has stopped before it.</summary>
    Errand? _stopped;

    /// <summary>The cell of what bars the way; null for nothing.</summary>
    public Grid? Cell => _thing.Now?.ThisGrid;

    /// <summary>
    /// Whether he stands before what bars the way to what that click has meant, or has done so until he broke it.
    /// </summary>
    /// <param name="own">The cell on which he stands.</param>
    public bool IsOnWayOf(ClickMeaning click, Grid own) => _cell?.StepsTo(own) == 1 && IsOnWayTo(click.Foe, click.Goal);

    /// <summary>
    /// Call it when the player sends the hero somewhere. What bars the way counts only on the same way once more: to
    /// that foe, wherever it is by now, or to that cell.
    /// </summary>
    public void ForgetUnlessOn(Errand errand)
    {
        // Once he has broken it, only the next click still goes on.
        if (Cell is null || !IsOnWayTo(errand.Quarry, errand.Goal))
            Forget();
    }

    /// <summary>Call it when the player does something else. Then the next time tells why once more.</summary>
    public void Forget() => (_thing, _cell, _stopped) = (default, null, null);

    /// <summary>
    /// Shows a message over the goal if no way leads there, or over what stands before the hero if he can break it. A
    /// wall needs no words, and neither does a foe, which may still come nearer.
    /// </summary>
    /// <param name="next">The next cell of the way; null if there is none.</param>
    public void Tell(Grid? next, Errand errand)
    {
        if (next?.GridEntity is GridFeature bar)
        {
            (_thing, _cell, _stopped) = (bar, next, errand);
            Tell("UI_Way_Barred", next);
        }
        else if (next is null && errand is { Quarry: null, Goal: var goal } && IsSeenOn(goal))
            Tell("UI_No_Way", goal);
    }

    bool IsOnWayTo(Enemy? foe, Grid goal) => foe is null ? goal == _stopped?.Goal : foe == _stopped?.Quarry;

    static bool IsSeenOn(Grid cell) =>
        (SeenThings.LookOf(cell) ?? cell.GridEntity?.Object.GetInChildren<Sprite>()) is { IsActive: true };

    static void Tell(string words, Grid over) =>
        InGameMessageManager.Instance.ShowLocalizedMessage(words, over.vector3Pos, InGameMessageManager.Warning);
}
