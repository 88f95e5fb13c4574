using Engine;

/// <summary>
/// Somebody new finds one new thing at home, and then the gate. What else is ready waits until he comes home again, or
/// until he opens it himself.
/// </summary>
public sealed class NewThings
{
    const int Homecomings = 5;

    readonly HashSet<string> _told = [];
    bool _wasOneShown;

    /// <summary>Whether something may open by itself.</summary>
    public bool MayOpen => !_wasOneShown || !IsNewcomer;

    /// <summary>
    /// He has begun something else by now: whatever opened would take his press, or lie over what he reads.
    /// </summary>
    public static bool IsPlayerBusy =>
        Game.Current.Screens.IsPressed
        || UIManager.InstanceOrNone is { CurrentOpenPopup: not null }
        || TutorialManager.InstanceOrNone is { IsRunningSequence: true };

    public static bool IsNewcomer =>
        SaveLoadDataManager.InstanceOrNone is { Server: { deathCount: var falls, clearCount: var victories } }
        && falls + victories <= Homecomings;

    public void ComeHome() => _wasOneShown = false;

    /// <returns>False for a goal that was told before: it stands in its line, and needs no more.</returns>
    public bool Tell(string goal) => _told.Add(goal);

    /// <summary>It did, and was enough.</summary>
    public void Open() => _wasOneShown = true;
}
