using Engine;

/// <summary>Plays the camp's reveal on a board of its screen. Closed too early, it comes again the next time.</summary>
public sealed class CurseReveal : Component
{
    Routine? _running;

    /// <summary>The curses that are seen while it runs.</summary>
    public bool[]? Overlay { get; private set; }

    /// <summary>Does nothing when none is due.</summary>
    /// <param name="ended">Not when it is cut short.</param>
    public void TryBegin(BingoBoardView board, Action ended)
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
        _running = null;
    }

    protected override void Disabled() => Cancel();
}
