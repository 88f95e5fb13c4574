/// <summary>
/// The time limit of a boss fight, which only runs while the game does. When it is over, most bosses become enraged.
/// Against the golden ghoul and raid bosses the fight is lost.
/// </summary>
public sealed class BossClock(EnemyBoss boss)
{
    public const float DefaultBossTimeLimitSeconds = 120,
        GoldenGhoulTimeLimitSeconds = 30;

    /// <summary>The limit for the golden ghoul, which screens also show before he has appeared.</summary>
    public static float LimitOfGoldenGhoul =>
        OwnLimitOf(DataManager.Instance.EnemyDB.GetEnemyByID((int)EnemyType.GoldenGhoul))
        ?? GoldenGhoulTimeLimitSeconds;

    public float Remaining { get; private set; }
    public bool IsRunning { get; private set; }

    /// <summary>Otherwise the fight is lost when the time is over.</summary>
    public static bool EndsInRage => Limit == BossLimit.Enrages;

    static GameModeType Mode => StageManager.Instance.ActiveGameMode;

    /// <summary>Developers also fight the star outside of its mode, in its room alone.</summary>
    static bool IsLimited => Limit != BossLimit.None && GameManager.Instance.CurrentRoom?.Type != RoomType.Stardust;

    static BossLimit Limit => GameManager.Instance.Mode?.BossLimit ?? BossLimit.Enrages;

    /// <summary>
    /// Developers also fight the golden ghoul outside of his mode: on his stage, or in his room alone.
    /// </summary>
    static bool IsGolden =>
        Mode == GameModeType.GoldenGhoul
        || SaveLoadDataManager.Instance.CurrentStage == StageType.GoldenGhoul
        || GameManager.Instance.CurrentRoom?.Type == RoomType.GoldenGhoul;

    /// <summary>Sets the clock back to the full limit.</summary>
    public void Reset()
    {
        IsRunning = false;
        Remaining = FindLimit();
        if (IsLimited)
            boss.ShowTime(Remaining);
    }

    /// <summary>Starts the clock, unless the hero hasn't moved yet or a raid boss is still being introduced.</summary>
    public void TryStart()
    {
        if (IsRunning || boss.IsDie || boss.IsEnraged || !IsLimited)
            return;
        GameManager game = GameManager.Instance;
        if (game.CurrentRoomPhase != GameManager.RoomPhase.Active)
            return;
        if (game.IsBossCinematicActive && Mode == GameModeType.BorderBlockade)
            return;
        // Reset once more, since the limit depends on the room, which is only known now.
        Reset();
        IsRunning = true;
        CampaignRunObjectiveTracker.BeginBossEncounter();
        RaidFight.Begin();
    }

    public void Stop() => IsRunning = false;

    /// <summary>Shortens the remaining time, for developers.</summary>
    public void Cut(float seconds) => Remaining = Math.Min(Remaining, seconds);

    public void Update()
    {
        if (!IsRunning)
            return;
        RaidFight.Tick(boss.Game.Clock.Delta);
        if (GameManager.Instance.InGamePlayPauseCheck())
            return;
        bool isOver = Count(boss.Game.Clock.Delta);
        boss.ShowTime(Remaining);
        if (isOver)
            End();
    }

    /// <summary>
    /// Counts down. True when the time is over. A party shares the limit, but each hero also has a limit of his own.
    /// </summary>
    bool Count(float seconds)
    {
        if (BorderBlockadePartyRuntime.IsActive)
        {
            bool isOver = BorderBlockadePartyRuntime.TickActiveHero(seconds, GameManager.Instance);
            Remaining = BorderBlockadePartyRuntime.TotalTimeRemaining;
            return isOver;
        }
        Remaining = Math.Max(0, Remaining - seconds);
        return Remaining <= 0;
    }

    float FindLimit()
    {
        if (BorderBlockadePartyRuntime.IsActive)
            return BorderBlockadePartyRuntime.TotalTimeRemaining;
        if (
            Mode == GameModeType.BorderBlockade
            && BorderBlockadeService.Instance.PendingRun?.config is { battleDurationSeconds: > 0 } raid
        )
            return raid.battleDurationSeconds;
        return IsGolden ? LimitOfGoldenGhoul : OwnLimitOf(boss.entry) ?? DefaultBossTimeLimitSeconds;
    }

    void End()
    {
        IsRunning = false;
        if (EndsInRage)
            boss.Rage();
        else
            GameManager.Instance.Defeat.RunOutOfTime();
    }

    static float? OwnLimitOf(EnemyData? kind) =>
        kind?.bossBattleSettings?.timeLimitSeconds is > 0 and var own ? own : null;
}
