using Engine;

/// <summary>
/// Shows on a board which curses were lifted in the camp (<see cref="CampCurseRevealDirector"/>). If its screen closes
/// too early, this is shown again the next time.
/// </summary>
public sealed class CurseReveal : Component
{
    Routine? _running;

    /// <summary>The slots that look cursed while this is shown; null at all other times.</summary>
    public bool[]? Overlay { get; private set; }

    /// <summary>Does nothing if there is nothing to show.</summary>
    /// <param name="ended">Called at the end, but not after <see cref="Cancel"/>.</param>
    public void Begin(BingoBoardView board, Action ended)
    {
        if (Overlay is not null || !CampCurseRevealDirector.TryBuildReveal(out bool[] cracking, out bool[] overlay))
            return;
        Overlay = overlay;
        board.ShowCursedSlots(overlay);
        board.SetSlotsInteractable(false);
        _running = Run(CampCurseRevealDirector.Co_Play(board, cracking, overlay, () =>
            {
                Cancel();
                board.SetSlotsInteractable(true);
                ended();
            }));
    }

    public void Cancel()
    {
        Overlay = null;
        _running?.Stop();
    }

    protected override void Disabled() => Cancel();
}
