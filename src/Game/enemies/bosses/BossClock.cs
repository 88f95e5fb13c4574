/// <summary>How long a boss can be fought before he rages. It runs only while play runs.</summary>
public sealed class BossClock(EnemyBoss boss)
{
    public const float DefaultBossTimeLimitSeconds = 120,
        GoldenGhoulTimeLimitSeconds = 30;

    public float Limit { get; private set; }
    public float Remaining { get; private set; }
    public bool IsRunning { get; private set; }

    /// <summary>Some fights last as long as they last.</summary>
    static bool IsLimited =>
        !GameManager.Instance.IsCharacterPracticeActive
        && StageManager.Instance.ActiveGameMode != GameModeType.Stardust
        && GameManager.Instance.CurrentRoom?.Type != RoomType.Stardust;

    static bool IsGolden =>
        StageManager.Instance.ActiveGameMode == GameModeType.GoldenGhoul
        || SaveLoadDataManager.Instance.CurrentStage == StageType.GoldenGhoul
        || GameManager.Instance.CurrentRoom?.Type == RoomType.GoldenGhoul;

    /// <summary>For a new life.</summary>
    public void Reset()
    {
        IsRunning = false;
        Remaining = Limit = FindLimit();
        if (IsLimited)
            boss.ShowTime(Remaining);
    }

    /// <summary>Not before the hero has moved, and not behind a raid's entrance.</summary>
    public void TryStart()
    {
        if (IsRunning || boss.IsDie || boss.IsEnraged || !boss.IsActive || !IsLimited)
            return;
        GameManager game = GameManager.Instance;
        if (game.CurrentRoomPhase != GameManager.RoomPhase.Active)
            return;
        if (game.IsBossCinematicActive && StageManager.Instance.ActiveGameMode == GameModeType.BorderBlockade)
            return;
        // Only now the room is known in which he is fought.
        Reset();
        IsRunning = true;
        CampaignRunObjectiveTracker.BeginBossEncounter();
        RaidFight.Begin();
    }

    public void Stop() => IsRunning = false;

    /// <summary>For developers.</summary>
    public void Cut(float seconds) => Remaining = Math.Min(Remaining, seconds);

    public void Update()
    {
        if (!IsRunning || !IsLimited)
            return;
        RaidFight.Tick(boss.Game.Clock.Delta);
        if (GameManager.Instance.InGamePlayPauseCheck())
            return;
        // A party has its time together, but each hero his own.
        bool isParty = BorderBlockadePartyRuntime.IsActive,
            isOver = isParty && BorderBlockadePartyRuntime.TickActiveHero(boss.Game.Clock.Delta, GameManager.Instance);
        Remaining = isParty
            ? BorderBlockadePartyRuntime.TotalTimeRemaining
            : Math.Max(0, Remaining - boss.Game.Clock.Delta);
        boss.ShowTime(Remaining);
        if (isParty ? !isOver : Remaining > 0)
            return;
        IsRunning = false;
        // There he has won by it.
        if (StageManager.Instance.ActiveGameMode == GameModeType.GoldenGhoul)
            GameManager.Instance.HandleGoldenGhoulTimeoutFailure();
        else if (StageManager.Instance.ActiveGameMode == GameModeType.BorderBlockade)
            GameManager.Instance.HandleBorderBlockadeTimeoutFailure();
        else
            boss.Rage();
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
        bool isGolden = IsGolden;
        EnemyData? kind = isGolden ? DataManager.Instance.EnemyDB.GetEnemyByID((int)EnemyType.GoldenGhoul) : boss.entry;
        return kind?.bossBattleSettings?.timeLimitSeconds is > 0 and var own ? own
            : isGolden ? GoldenGhoulTimeLimitSeconds
            : DefaultBossTimeLimitSeconds;
    }
}
