using System.Collections;
using Engine;

/// <summary>The way to the list of special modes, and back to it from whatever was opened there.</summary>
public sealed class ModeListOpener : Component
{
    Routine? _opening;

    static IModeList? Modes => Game.Find<IModeList>();
    static bool IsStackBusy => UIManager.Instance is { IsTransitioning: true };

    public void Open()
    {
        if (Modes is not { } modes) return;
        BorderBlockadeService.WarmupOverview();
        modes.Open();
    }

    public void Restore()
    {
        _opening?.Stop();
        _opening = Run(Co_Restore());
    }

    /// <summary>One that is on its way goes on.</summary>
    public void OpenRaid()
    {
        BorderBlockadeService.WarmupOverview();
        if (_opening is null or { HasEnded: true }) _opening = Run(Co_OpenRaid());
    }

    static IEnumerator Co_Restore()
    {
        yield return Wait.While(() => IsStackBusy);
        // Below what was closed it is still there, and takes taps again.
        if (Modes is { IsOpen: false } modes) modes.Open();
    }

    static IEnumerator Co_OpenRaid()
    {
        yield return Wait.While(() => IsStackBusy);
        if (Modes is { IsOpen: false } closed)
        {
            closed.Open();
            yield return null;
        }
        Modes?.OpenBorderBlockadeEntryFromShortcut();
    }
}
