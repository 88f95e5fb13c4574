using System.Collections;
using Engine;

/// <summary>
/// Decides what opens by itself in the camp, and when: never in a player's way. Newcomers would be overwhelmed by
/// everything that is new. So after each of their first runs only one new thing opens by itself. The others wait for
/// the next arrival, or until the player opens them.
/// </summary>
public sealed class NewThings(InputHold hold)
{
    /// <summary>A player is a newcomer until he has ended more runs than these.</summary>
    const int Homecomings = 5;

    /// <summary>
    /// The rewards that the result of the last run has explained. Until the hero is home, the second list holds them.
    /// </summary>
    IReadOnlyList<Item> _explained = [],
        _explainedOnWay = [];
    bool _wasOneShown;

    /// <summary>
    /// Whether something new may open by itself. After the very first run, an explanation of the rewards is news
    /// enough: the places where they are spent only open after the next run, and the player was told so.
    /// </summary>
    public bool MayOpen
    {
        get
        {
            if (!IsNewcomer)
                return true;
            bool hasReadEnough = IsFirstHomecoming && _explained.Count > 0;
            return !_wasOneShown && !hasReadEnough;
        }
    }

    /// <summary>
    /// Whether the player may be led to the place where star seeds are spent. That is also allowed right after the
    /// result has explained them.
    /// </summary>
    public bool MayShowSeeds =>
        MayOpen || !_wasOneShown && _explained.Any(static item => item.itemID == (int)ItemIDType.StarSeed);

    public static bool IsNewcomer => EndedRuns <= Homecomings;
    static bool IsFirstHomecoming => EndedRuns <= 1;

    static int EndedRuns =>
        SaveLoadDataManager.Instance.Server.deathCount + SaveLoadDataManager.Instance.Server.clearCount;

    /// <summary>Opens something new once the player is free, and waits until he has closed it.</summary>
    public IEnumerator Co_Show(NewThing one)
    {
        if (!IsDue())
            yield break;
        if (one.IsUndecided())
        {
            // The hero can walk meanwhile.
            hold.Drop();
            yield return Wait.While(one.IsUndecided, one.LongestDecisionSeconds);
        }
        yield return Lull.Co_Await();
        // Asked again, since a newcomer may have had a lesson meanwhile, which is enough, or have left for a run.
        if (!IsDue() || one.Open() is not { } reading)
            yield break;
        NoteOpened();
        yield return reading;

        bool IsDue() => MayOpen && one.IsThere() && GameManager.Instance.CurrentState != GameManager.GameState.InRun;
    }

    public void ComeHome()
    {
        _wasOneShown = false;
        _explained = _explainedOnWay;
        _explainedOnWay = [];
        Game.Own<RewardDoors>().ComeHome();
    }

    /// <summary>Called when the result of a run explains new rewards.</summary>
    public void NoteExplained(IReadOnlyList<Item> won) => _explainedOnWay = won;

    /// <summary>Called when something new has opened, which is enough until the next homecoming.</summary>
    public void NoteOpened() => _wasOneShown = true;
}
