/*
 * Answers each GuestFact with a number, which SpokenLine.Fits compares with the range that a line
 * asks for. The numbers come from this person's save entry, the notes on the last run and the
 * running game, and are read anew at each call. Talker.Greet counts a visit only after choosing
 * the words, so Visits leaves out the present one.
 */
using Engine;

/// <summary>The player as somebody sees him to whom he comes.</summary>
public sealed class Guest(MetPersonSave met)
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static LastRunSave Last => Save.Local.lastRun;
    static GameManager Play => GameManager.Instance;
    static bool IsInRun => Play.CurrentState == GameManager.GameState.InRun;

    public static StageType Place => Save.CurrentStage;
    /// <summary>
    /// Counts calendar days, not spans of 24 hours: from 23:50 to 00:10 is one day.
    /// </summary>
    public static int Today => DateOnly.FromDateTime(Game.Current.Clock.GetLocalNow().DateTime).DayNumber;

    /// <summary>The boss to whom the player fell in his last run; null for none.</summary>
    public static TextRecord? Boss =>
        Last.boss.Length > 0 ? Game.Of<Content>().Find<EnemyData>(Last.boss)?.displayName : null;

    /// <summary>Whether the hero is on the way that his last run has taken.</summary>
    static bool IsSameWay => IsInRun && Last.route?.IsSame(LastRun.Way) == true;

    /// <summary>
    /// Differences are kept from going below 0, for instance when the clock was set back. After a
    /// fall on floor 4, PastFall is 2 on floor 6 of the same route. Health counts as 100 without an
    /// active hero. A fact without a case here throws.
    /// </summary>
    public int Know(GuestFact fact) =>
        fact switch
        {
            GuestFact.Visits => met.visits,
            GuestFact.DaysAway => met.visits > 0 ? Math.Max(0, Today - met.lastDay) : 0,
            GuestFact.Hour => Game.Current.Clock.GetLocalNow().Hour,
            GuestFact.Runs => Save.Local.normalRunCount,
            GuestFact.Wins => Last.wins,
            GuestFact.GaveUp => Last.isGivenUp ? 1 : 0,
            GuestFact.FellOn => Last.fellOn,
            GuestFact.Farther => Last.fellOnBefore > 0 ? Math.Max(0, Last.fellOn - Last.fellOnBefore) : 0,
            GuestFact.BossFalls => Boss is not null && (!IsInRun || IsSameWay) ? Last.bossFalls : 0,
            GuestFact.Karma => (int)KarmaManager.Instance.CurrentKarmaPoints,
            GuestFact.Gold => ItemManager.Instance.Gold,
            GuestFact.Keys => ItemManager.Instance.Keys,
            GuestFact.Pickaxes => ItemManager.Instance.Pickaxes,
            GuestFact.Health => (int)((Play.ActivePlayer?.HealthSystem.HealthRatio ?? 1) * 100),
            GuestFact.Floor => IsInRun ? StageManager.Instance.GetDisplayedCurrentFloor() : 0,
            GuestFact.PastFall => IsSameWay && Last.fellOn > 0
                ? Math.Max(0, StageManager.Instance.GetDisplayedCurrentFloor() - Last.fellOn)
                : 0,
            GuestFact.BossNext => Play.FinalFloor.IsBossNext ? 1 : 0,
            _ => throw new ArgumentOutOfRangeException(nameof(fact), fact, null),
        };
}
