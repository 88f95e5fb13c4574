/// <summary>
/// The time limit of a boss fight, which only runs while the game does. When it is over, most bosses become enraged. A
/// special mode may have another limit, and may be lost then.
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

    static SpecialMode? Mode => GameManager.Instance.Mode;

    /// <summary>Developers also fight the star outside of its mode, in its room alone.</summary>
    static bool IsLimited => Limit != BossLimit.None && GameManager.Instance.CurrentRoom?.Type != RoomType.Stardust;

    static BossLimit Limit => Mode?.BossLimit ?? BossLimit.Enrages;

    /// <summary>Sets the clock back to the full limit.</summary>
    public void Reset()
    {
        IsRunning = false;
        Remaining = Mode?.BossSeconds ?? OwnLimitOf(boss.entry) ?? DefaultBossTimeLimitSeconds;
        if (IsLimited)
            boss.ShowTime(Remaining);
    }

    /// <summary>Starts the clock, unless the hero hasn't moved yet or the mode waits for the introduction.</summary>
    public void TryStart()
    {
        if (IsRunning || boss.IsDie || boss.IsEnraged || !IsLimited)
            return;
        GameManager game = GameManager.Instance;
        if (game.CurrentRoomPhase != GameManager.RoomPhase.Active)
            return;
        if (game.IsBossCinematicActive && Mode is { BossTimeAwaitsIntro: true })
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

    /// <summary>A fight that is lost when the time is over goes on for at least so long.</summary>
    public void LeaveAtLeast(float seconds)
    {
        if (!EndsInRage)
            Remaining = Math.Max(Remaining, seconds);
    }

    public void Update()
    {
        if (!IsRunning)
            return;
        RaidFight.Tick(boss.Game.Clock.Delta);
        if (GameManager.Instance.InGamePlayPauseCheck())
            return;
        float seconds = boss.Game.Clock.Delta;
        Remaining = Mode?.CountDown(Remaining, seconds) ?? Math.Max(0, Remaining - seconds);
        boss.ShowTime(Remaining);
        if (Remaining <= 0)
            End();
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
