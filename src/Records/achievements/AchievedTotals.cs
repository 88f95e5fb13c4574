using System.Collections.Frozen;

/// <summary>
/// The totals for achievements that follow from an account's progress. The game finds them in its save, so the player
/// sees at once what he has reached, and the server finds them in its own records when it pays. All other totals are
/// counted by devices.
/// </summary>
public abstract class AchievedTotals
{
    const string FirstChapter = "main_001",
        SecondChapter = "main_002";

    static readonly FrozenDictionary<AchievementTriggerType, Func<AchievedTotals, int>> _all = new Dictionary<
        AchievementTriggerType,
        Func<AchievedTotals, int>
    >
    {
        [AchievementTriggerType.TutorialClear] = static own => own.HasLearned ? 1 : 0,
        [AchievementTriggerType.ClearStage] = static own => own.StagesOf(FirstChapter),
        [AchievementTriggerType.ClearChapter] = static own => own.IsCleared(FirstChapter) ? 1 : 0,
        [AchievementTriggerType.ClearStageChapter2] = static own => own.StagesOf(SecondChapter),
        [AchievementTriggerType.ClearChapterChapter2] = static own => own.IsCleared(SecondChapter) ? 1 : 0,
        [AchievementTriggerType.ClearGoldenGhoulStage] = static own => own.GoldenGhoulLevel,
        [AchievementTriggerType.ClearChallengeMode] = static own => own.ChallengeLevel,
        [AchievementTriggerType.OwnHeroCount] = static own => CountHeroes(own.IsWon),
        [AchievementTriggerType.OwnMaxBreakthroughHeroCount] = static own =>
            CountHeroes(hero => own.BreakthroughsOf(hero) >= HeroPrices.MostBreakthroughs),
        [AchievementTriggerType.RegisterBlessingCodex] = static own => own.Blessings,
        [AchievementTriggerType.ReachAstraLevel] = static own => own.AstraLevel,
        [AchievementTriggerType.UseSatietyTotal] = static own => own.SatietySpent,
    }.ToFrozenDictionary();

    protected abstract bool HasLearned { get; }

    /// <summary>The highest level that was cleared; 0 for none.</summary>
    protected abstract int GoldenGhoulLevel { get; }

    /// <inheritdoc cref="GoldenGhoulLevel"/>
    protected abstract int ChallengeLevel { get; }

    /// <summary>How many blessings were discovered.</summary>
    protected abstract int Blessings { get; }

    /// <summary>Attack and health together.</summary>
    protected abstract int AstraLevel { get; }
    protected abstract int SatietySpent { get; }

    /// <summary>False for what devices count.</summary>
    public static bool Has(AchievementTriggerType counts) => _all.ContainsKey(counts);

    /// <summary>Null for what devices count.</summary>
    public int? Of(AchievementTriggerType counts) => _all.GetValueOrDefault(counts)?.Invoke(this);

    /// <summary>How many stages of the chapter were cleared at normal difficulty.</summary>
    protected abstract int StagesOf(string chapter);
    protected abstract bool IsCleared(string chapter);
    protected abstract bool IsWon(PlayerType hero);
    protected abstract int BreakthroughsOf(PlayerType hero);

    static int CountHeroes(Func<PlayerType, bool> isCounted) =>
        Enumerable.Range(0, (int)PlayerType.Total).Count(hero => isCounted((PlayerType)hero));
}
