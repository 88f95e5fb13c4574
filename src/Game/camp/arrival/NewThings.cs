using Engine;

/// <summary>
/// Lets only one new thing open by itself when a newcomer comes home from a run. The others wait for his next
/// homecoming, or until he opens them himself.
/// </summary>
public sealed class NewThings
{
    const int Homecomings = 5;

    IReadOnlyList<Item> _explained = [],
        _explainedOnWay = [];
    bool _wasOneShown;

    /// <summary>
    /// Whether something may open by itself. Rewards that were explained are enough only for the first homecoming: what
    /// they are for opens after the next run, and the player was told so.
    /// </summary>
    public bool MayOpen => !_wasOneShown && (_explained.Count == 0 || !IsFirstHomecoming) || !IsNewcomer;

    /// <summary>
    /// Whether the player is doing something else. Anything that opened now would take his press, or cover what he
    /// reads.
    /// </summary>
    public static bool IsPlayerBusy =>
        Game.Current.Screens.IsPressed
        || UIManager.Instance.CurrentOpenPopup is not null
        || TutorialManager.Instance.IsRunningSequence;

    public static bool IsNewcomer => EndedRuns <= Homecomings;
    public static bool IsFirstHomecoming => EndedRuns <= 1;

    static int EndedRuns =>
        SaveLoadDataManager.Instance.Server.deathCount + SaveLoadDataManager.Instance.Server.clearCount;

    public void ComeHome()
    {
        _wasOneShown = false;
        _explained = _explainedOnWay;
        _explainedOnWay = [];
        Game.Own<RewardDoors>().ComeHome();
    }

    /// <summary>
    /// Called when the result of a run explains new rewards. That is enough news for this homecoming.
    /// </summary>
    public void Explain(IReadOnlyList<Item> won) => _explainedOnWay = won;

    /// <summary>
    /// Whether the player may be led to the place where the reward is spent. He may have just read of it.
    /// </summary>
    public bool MayShowUseOf(ItemIDType reward) =>
        MayOpen || !_wasOneShown && _explained.Any(item => item.itemID == (int)reward);

    /// <summary>Called when something new has opened, which is enough until the next homecoming.</summary>
    public void Open() => _wasOneShown = true;
}
