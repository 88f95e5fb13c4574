using Engine;

/// <summary>
/// Somebody new finds one new thing at home, and then the gate. What else is ready waits until he comes home again, or
/// until he opens it himself.
/// </summary>
public sealed class NewThings
{
    const int Homecomings = 5;

    readonly HashSet<string> _told = [];
    IReadOnlyList<Item> _explained = [],
        _explainedOnWay = [];
    bool _wasOneShown;

    /// <summary>Whether something may open by itself.</summary>
    public bool MayOpen => !_wasOneShown && _explained.Count == 0 || !IsNewcomer;

    /// <summary>
    /// He has begun something else by now: whatever opened would take his press, or lie over what he reads.
    /// </summary>
    public static bool IsPlayerBusy =>
        Game.Current.Screens.IsPressed
        || UIManager.Instance.CurrentOpenPopup is not null
        || TutorialManager.Instance.IsRunningSequence;

    public static bool IsNewcomer =>
        SaveLoadDataManager.Instance.Server.deathCount + SaveLoadDataManager.Instance.Server.clearCount <= Homecomings;

    public void ComeHome()
    {
        _wasOneShown = false;
        _explained = _explainedOnWay;
        _explainedOnWay = [];
        Game.Own<RewardDoors>().ComeHome();
    }

    /// <summary>
    /// The result of his run says what these are for. That is new enough to come home with: no shop and no box has to
    /// wait there, too.
    /// </summary>
    public void Explain(IReadOnlyList<Item> won) => _explainedOnWay = won;

    /// <summary>He may be led to where that is spent, also when he has just read of it.</summary>
    public bool MayShowUseOf(ItemIDType reward) =>
        MayOpen || !_wasOneShown && _explained.Any(item => item.itemID == (int)reward);

    /// <returns>False for a goal that was told before: it stands in its line, and needs no more.</returns>
    public bool Tell(string goal) => _told.Add(goal);

    /// <summary>Something new has opened, and is enough until he comes home again.</summary>
    public void Open() => _wasOneShown = true;
}
