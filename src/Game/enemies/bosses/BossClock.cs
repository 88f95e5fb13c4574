/// <summary>How long a boss can be fought before he rages. It runs only while play runs.</summary>
public sealed class BossClock(EnemyBoss boss)
{
    public const float DefaultBossTimeLimitSeconds = 120,
        GoldenGhoulTimeLimitSeconds = 30;

    /// <summary>The limit of the golden ghoul's fight, also before he is there.</summary>
    public static float LimitOfGoldenGhoul =>
        OwnLimitOf(DataManager.Instance.EnemyDB.GetEnemyByID((int)EnemyType.GoldenGhoul))
        ?? GoldenGhoulTimeLimitSeconds;

    public float Remaining { get; private set; }
    public bool IsRunning { get; private set; }

    /// <summary>Practice and the fight for stardust have no limit.</summary>
    static bool IsLimited =>
        !GameManager.Instance.IsCharacterPracticeActive
        && StageManager.Instance.ActiveGameMode != GameModeType.Stardust
        && GameManager.Instance.CurrentRoom?.Type != RoomType.Stardust;

    /// <summary>Developers fight him outside of his mode too: on his stage, or in his room alone.</summary>
    static bool IsGolden =>
        StageManager.Instance.ActiveGameMode == GameModeType.GoldenGhoul
        || SaveLoadDataManager.Instance.CurrentStage == StageType.GoldenGhoul
        || GameManager.Instance.CurrentRoom?.Type == RoomType.GoldenGhoul;

    /// <summary>Begins anew for a new life.</summary>
    public void Reset()
    {
        IsRunning = false;
        Remaining = FindLimit();
        if (IsLimited)
            boss.ShowTime(Remaining);
    }

    /// <summary>
    /// Starts the clock, but not before the hero has moved, and not during the entrance of a raid's boss.
    /// </summary>
    public void TryStart()
    {
        if (IsRunning || boss.IsDie || boss.IsEnraged || !boss.IsActive || !IsLimited)
            return;
        GameManager game = GameManager.Instance;
        if (game.CurrentRoomPhase != GameManager.RoomPhase.Active)
            return;
        if (game.IsBossCinematicActive && StageManager.Instance.ActiveGameMode == GameModeType.BorderBlockade)
            return;
        // The limit is found anew, since only now the room is known in which he is fought.
        Reset();
        IsRunning = true;
        CampaignRunObjectiveTracker.BeginBossEncounter();
        RaidFight.Begin();
    }

    public void Stop() => IsRunning = false;

    /// <summary>Cuts the time short, for developers.</summary>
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
        if (!isOver)
            return;
        IsRunning = false;
        // The golden ghoul and the boss of a raid have won by it, all others rage.
        if (StageManager.Instance.ActiveGameMode == GameModeType.GoldenGhoul)
            GameManager.Instance.HandleGoldenGhoulTimeoutFailure();
        else if (StageManager.Instance.ActiveGameMode == GameModeType.BorderBlockade)
            GameManager.Instance.HandleBorderBlockadeTimeoutFailure();
        else
            boss.Rage();
    }

    /// <summary>True when the time is over. A party has it together, but each hero his own part.</summary>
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
            StageManager.Instance.ActiveGameMode == GameModeType.BorderBlockade
            && BorderBlockadeService.Instance.PendingRun?.config is { battleDurationSeconds: > 0 } raid
        )
            return raid.battleDurationSeconds;
        return IsGolden ? LimitOfGoldenGhoul : OwnLimitOf(boss.entry) ?? DefaultBossTimeLimitSeconds;
    }

    static float? OwnLimitOf(EnemyData? kind) =>
        kind?.bossBattleSettings?.timeLimitSeconds is > 0 and var own ? own : null;
}
