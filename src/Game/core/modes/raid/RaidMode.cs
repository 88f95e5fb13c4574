using System.Collections;
using Engine;

/// <summary>
/// A fight at the border: a party of heroes against one boss. Won or lost, the server hears of it, and the player reads
/// what it was worth.
/// </summary>
sealed class RaidMode : SpecialMode
{
    public override bool ClaimsByItself => true;
    public override bool OffersRevival => false;
    public override bool HasParty => true;
    public override BossLimit BossLimit => BossLimit.Loses;
    public override bool BossTimeAwaitsIntro => true;
    public override bool HasVastBoss => Raid.PendingRun?.config is { UsesExtendedBossHealth: true };

    public override float? BossSeconds =>
        BorderBlockadePartyRuntime.IsActive ? BorderBlockadePartyRuntime.TotalTimeRemaining
        : Raid.PendingRun?.config is { battleDurationSeconds: > 0 } raid ? raid.battleDurationSeconds
        : null;

    public override int OpenLevel => (int)BorderBlockadeDifficulty.Normal;
    public override int LastLevel => Raid.PendingRun?.config?.MaxDifficulty ?? EventModeData.BorderBlockadeMaxLevel;

    /// <summary>A practice costs nothing.</summary>
    public override string LeaveQuestion =>
        Raid.PendingRun is { practice: false } ? "run.leave_raid" : base.LeaveQuestion;

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    public override void Prepare()
    {
        BorderBlockadePartyRuntime.Begin(Raid.PendingRun);
        if (BorderBlockadePartyRuntime.CurrentParty is [var first, ..])
            Play.currentPlayerType = first;
    }

    public override IEnumerable<RoomPrefabEntry> ChooseRooms(SpecialMapRegistry.Entry map) =>
        Raid.PendingRun?.config?.ResolveRoomEntry(map.roomDatabase) is { } own ? [own] : base.ChooseRooms(map);

    public override StageSetting OwnSetting(StageType stage)
    {
        BorderBlockadeDifficultyConfig? difficulty = Raid.PendingRun is { } raid
            ? raid.config?.GetDifficulty(raid.difficulty)
            : null;
        return new()
        {
            stageType = stage,
            totalFloors = 1,
            enemyHpMultiplier = Math.Max(difficulty?.bossHpMultiplier ?? 1, SpecialSettings.LeastMultiplier),
            enemyAtkMultiplier = Math.Max(difficulty?.bossAttackMultiplier ?? 1, SpecialSettings.LeastMultiplier),
        };
    }

    public override void LayBoard()
    {
        LayBoard(BingoSize.Size3x3, curses: 0);
        BorderBlockadeRaidLoadout.LayBoard(Save);
    }

    public override void Equip(Player? hero) => BorderBlockadeRaidLoadout.GiveCards(hero);

    public override void Arrive() => Play.Run(Co_LetLayBoard());

    /// <summary>A party shares the time, but each hero also has a limit of his own.</summary>
    public override float CountDown(float left, float seconds)
    {
        if (!BorderBlockadePartyRuntime.IsActive)
            return base.CountDown(left, seconds);
        BorderBlockadePartyRuntime.TickActiveHero(seconds, Play);
        return BorderBlockadePartyRuntime.TotalTimeRemaining;
    }

    public override bool TryBringNextHero() => BorderBlockadePartyRuntime.TryHandlePlayerDefeat(Play);

    public override IEnumerator Co_Pay(ModeResult result) => Co_Settle(isWon: true, result);

    /// <summary>The key of a fight that can't go on isn't lost: the next one uses the attempt that was paid.</summary>
    public override IEnumerator Co_GiveBack(ModeLoss loss, ModeResult result)
    {
        if (loss == ModeLoss.TimeOver)
            Raid.MarkPendingRunTimedOut();
        if (loss != ModeLoss.CantGoOn)
            yield return Co_Settle(isWon: false, result);
    }

    public override void Forget()
    {
        BorderBlockadePartyRuntime.End();
        Raid.ClearPendingRun();
    }

    /// <summary>
    /// Lets the player lay his board as soon as the name of the stage has gone from the screen, and he has no other
    /// screen open, such as the settings.
    /// </summary>
    IEnumerator Co_LetLayBoard()
    {
        const float LongestSecondsBefore = 0.75f,
            LongestSeconds = 5;
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        yield return Wait.While(() => !covers.IsStageAnnouncementVisible, LongestSecondsBefore);
        yield return Wait.While(() => covers.IsStageAnnouncementVisible, LongestSeconds);
        yield return Lull.Co_Await();
        // He may have given up meanwhile, and pay for the next fight already.
        if (Play.Mode == this)
            BorderBlockadePopupController.TryOpenRaidBlessArrangeAfterDungeonEnter();
    }

    static IEnumerator Co_Settle(bool isWon, ModeResult result)
    {
        // Or the next hero would take over while the server is asked.
        BorderBlockadePartyRuntime.End();
        int coins = 0;
        BorderBlockadeService.PendingRunContext? run = Raid.PendingRun;
        BorderBlockadeService.ScoreResult? score = run?.scoreResult;
        if (!isWon)
            Raid.TryCapturePendingRunFailureScore(out score);
        if (score is not null && run is { practice: false })
        {
            Task<BorderBlockadeSubmitRunResponse?> told = Raid.SubmitPendingRunAsync(isWon);
            yield return told;
            if (told is { IsCompletedSuccessfully: true, Result: { } answer })
            {
                score.isNewRecord = answer.leaderboardNewBest;
                coins = answer.awardedCoin;
            }
            else
                Log.Warning("[BorderBlockade] the server hasn't confirmed the result, which is sent again later");
        }
        Raid.ClearPendingRun();
        PopupCanvasManager.Instance.HideBorderBlockadeRaidRecord();
        if (score is null || run is null)
        {
            Log.Warning("[BorderBlockade] there is no score, so the fight ends as any other mode does");
            yield break;
        }
        PopupCanvasManager.Instance.modes.RestoreRaid();
        result.Own = new RaidResult(score, coins)
        {
            BossLoss = run.bossMaxHp > 0 ? (int)(100 * score.damage / run.bossMaxHp) : null,
            MostCoins = Game.Of<Content>().Get<RaidRules>(RaidRules.ResourceName).CoinsAt(run.difficulty),
        };
    }
}
