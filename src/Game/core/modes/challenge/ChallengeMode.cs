using System.Collections;
using Audio.SFX;
using Engine;
using static EventAttemptPendingStore;

/// <summary>
/// The challenge leads through several stages, each with its own boss. The server pays for every boss that was beaten,
/// also when the hero falls later. This is its first chapter; the later ones are a <see cref="ChapterMode"/>.
/// </summary>
class ChallengeMode : LevelMode
{
    const float HoldSeconds = 1;

    public override bool IsPaidUnderResult => true;
    public override bool OffersRevival => false;
    public override int MostContinues => 3;
    public override bool AllowsPickaxe => true;
    public override bool KeepsVitals => true;
    public override bool RecordsFloors => true;
    public override float KarmaShare => 0.5f;
    public override string Title => "UI_Mode_Challenge";
    public override string LeaveQuestion => "run.leave_challenge";
    public override PopupUI EntryPopup => Popups.Get<ChallengeConfirmPopupUI>();

    /// <summary>The account also keeps that it was opened.</summary>
    public override bool IsOpen => Save.Server.classicModeUnlocked || base.IsOpen;

    /// <summary>It is a long way, so he also reads on which floor he is.</summary>
    public override string HudLine =>
        Game.Of<Texts>()
            .Format("modes.level_and_floor", EventModeData.GetModeLevel(Type), Stages.GetDisplayedCurrentFloor());

    public override string BestLine => new FirstChallenge().BestLine;

    public override ref int HighestWon => ref Save.Server.highestClassicChallengeCleared;

    protected override int StoredLevel
    {
        get => Save.Server.classicChallengeLevel;
        set => Save.Server.classicChallengeLevel = value;
    }

    protected static ClassicRunState? State => Save.Progress.classicRun;

    /// <summary>Null when the content no longer has the chapter of a run that goes on.</summary>
    protected virtual ChallengeEntry? Chapter => new FirstChallenge();

    /// <summary>A new run hasn't beaten any.</summary>
    public static void ForgetBosses()
    {
        if (State is { } run)
            run.highestCheckpointFloorClearedThisRun = 0;
    }

    public override ToldLevels Read(SaveSnapshotServerFields told) =>
        new(
            told.hasHighestClassicChallengeCleared ? told.highestClassicChallengeCleared : null,
            told.hasClassicChallengeLevel ? told.classicChallengeLevel : null
        );

    public override ToldLevels Read(RunClaimEventRewardResponse told) =>
        ToldLevels.Of(told.progressHighestClassicAfter, told.progressClassicChallengeLevelAfter);

    /// <summary>The server also counts single floors.</summary>
    public override bool TryTake(RunClaimEventRewardResponse answer, int level)
    {
        bool isTold = base.TryTake(answer, level);
        Save.RecordChallengeBestFloor(level, answer.progressChallengeBestFloorAfter);
        Save.ApplyClassicCheckpointClaimedThrough(level, answer.progressClassicCheckpointClaimedThroughAfter);
        return isTold
            || answer
                is { progressChallengeBestFloorAfter: >= 1 }
                    or { progressClassicCheckpointClaimedThroughAfter: >= 1 };
    }

    public override StageType? OnMap() => Stages.GetUpcomingRunStartStage();

    public override void Prepare() => ForgetBosses();

    public override void LayBoard() => LayBoard(BingoSize.Size4x4);

    /// <summary>Each stage is harder than the one before, as its theme says.</summary>
    public override void Adapt(StageSetting setting)
    {
        setting.totalFloors = StageManager.ClassicSegmentFloorCount;
        ThemeGrowth[] themes = Game.Of<Content>().Get<FloorGrowth>("floors").classicThemes;
        int theme = ThemeOf(setting.stageType);
        if (theme >= themes.Length)
            return;
        setting.enemyHpMultiplier *= themes[theme].hp;
        setting.enemyAtkMultiplier *= themes[theme].attack;
    }

    public override (float Health, float Attack) GrowthOn(FloorGrowth floors) =>
        (floors.classicHpPerFloor, floors.classicAttackPerFloor);

    /// <summary>Notes him as a checkpoint if other stages follow, and otherwise the victory.</summary>
    public override void BossFell()
    {
        if (Stages.Segments.TryGetBossCheckpoint(out int floor))
            Note(floor);
        else if (Play is { Counts: true, FinalFloor.IsHere: true })
            OweVictory();
    }

    public override void FloorReached() =>
        Save.BestFloors.RecordChallenge(Save.Progress.selectedEventModeLevel, Stages.GetDisplayedCurrentFloor());

    public override bool TryGoOn()
    {
        if (!Stages.Segments.TryPeekNext(out StageType next))
            return false;
        Note((ClassicSegments.Current + 1) * StageManager.ClassicSegmentFloorCount);
        Save.BestFloors.RecordRun();
        Passage.Lead(Play, () => Play.RunStart.GoOnWith(next, Stages.Segments.Advance), HoldSeconds, onMap: next);
        Play.BroadcastRoomExit(Play.CurrentRoom?.roomData);
        Sfx.Play(SfxId.World_FloorTransition);
        return true;
    }

    public override bool IsWon() => Stages.IsLastSegment;

    /// <summary>Only the last level pays again.</summary>
    public override List<StageClearRewardEntry> RewardsOf(EventModeLevelRow row, int level)
    {
        if (HighestWon < Math.Max(level, 1))
            return row.firstClearRewards;
        return level >= LastLevel ? row.repeatClearRewards : [];
    }

    /// <summary>Each boss pays once on a level, and those that have paid are left out.</summary>
    public override List<RewardPopup.RewardItemData> Prize() =>
        [
            .. (Chapter?.RewardsOn(EventModeData.GetModeLevel(GameModeType.Classic)) ?? [])
                .Where(static reward => !reward.WasTaken)
                .GroupBy(static reward => reward.Item, static reward => reward.Count)
                .Select(static reward => new RewardPopup.RewardItemData(reward.Key, reward.Sum())),
        ];

    /// <summary>A run without an entry gets a new one, which drops unpaid entries and asks the server.</summary>
    public override PendingEventAttempt? FindEntry()
    {
        if (!Play.Counts)
            return null;
        return PaidEntry.Find()
            ?? Find(
                BeginNewAttempt(
                    nameof(GameModeType.Classic),
                    EventModeData.GetModeLevel(GameModeType.Classic),
                    rewardMultiplier: 1,
                    entryCostType: "",
                    entryCostAmount: 0,
                    entryViaDailyAdSlot: false
                )
            );
    }

    /// <summary>Asks until the server has paid for all forty floors, or the player gives up asking.</summary>
    public override IEnumerator Co_Claim(PendingEventAttempt entry, Action<bool> ended)
    {
        ConnectionNotices notices = PopupCanvasManager.Instance.connection;
        while (true)
        {
            Task<ClaimResult> claim = TryClaimAsync(
                entry,
                isWon: true,
                EventModeData.ClassicCheckpointFullClearFloor,
                ModeVictory.Tries
            );
            yield return claim;
            ClaimOutcome outcome = claim.IsCompletedSuccessfully ? claim.Result.Outcome : ClaimOutcome.Owed;
            if (outcome == ClaimOutcome.Paid)
            {
                ended(true);
                yield break;
            }
            Log.Warning("[ClassicClaim] clear not settled; keeping result and pending attempt for reconnect.");
            if (outcome != ClaimOutcome.Owed)
            {
                notices.ShowDisconnectAndRestart("classic_claim_terminal_without_reward");
                break;
            }
            bool isWanted = false;
            yield return notices.Co_AskAgain("RunLifecycle.ClassicClearClaim", "classic_claim_watchdog", () =>
                isWanted = true
            );
            if (!isWanted)
                break;
        }
        ended(false);
    }

    /// <summary>Claims the rewards of the checkpoints behind him that weren't paid before.</summary>
    public override IEnumerator Co_GiveBack(ModeLoss loss, ModeResult result)
    {
        ToldProgress.Tell();
        int floor = FloorToPay();
        int level = EventModeData.GetModeLevel(GameModeType.Classic);
        Log.Info(
            $"[ClassicCheckpoint] claim after a defeat: segmentIndex={ClassicSegments.Current} "
                + $"bossClearedFloor={State?.highestCheckpointFloorClearedThisRun} claimFloor={floor}"
        );
        if (floor < 1 || !Save.HasRemainingClassicCheckpointRewards(level) || FindEntry() is not { } entry)
            yield break;
        // Until the server has answered, it is asked again.
        MarkOwed(entry, floor);
        Task<ClaimResult> claim = TryClaimAsync(entry, isWon: false, floor, tries: 1);
        yield return Wait.Ended(claim, ModeResult.LongestWaitSeconds);
        int gems = claim.IsCompletedSuccessfully ? GemsOf(claim.Result.Answer) : 0;
        if (gems > 0)
            result.Rewards.Add(new(ItemIDType.StarGem, gems));
    }

    /// <summary>
    /// Notes outside of the run that a boss is to be paid. A run in which the game is closed may never go on, and then
    /// nothing else would remember him.
    /// </summary>
    protected virtual void Owe(int floor)
    {
        if (
            Save.HasRemainingClassicCheckpointRewards(EventModeData.GetModeLevel(GameModeType.Classic))
            && Find(Save.Progress.currentEventAttemptId) is { } entry
        )
            MarkOwed(entry, floor);
    }

    protected virtual void OweVictory() => MarkCleared(Save.Progress.currentEventAttemptId);

    /// <summary>
    /// The highest checkpoint behind the hero. The noted one is saved, so a run keeps it over a break.
    /// </summary>
    protected static int FloorToPay()
    {
        int here =
            Play.CurrentRoom is { IsAlive: true, IsCleared: true }
            && Stages.Segments.TryGetBossCheckpoint(out int floor)
                ? floor
                : 0;
        int behind = ClassicSegments.Current * StageManager.ClassicSegmentFloorCount;
        int noted = State?.highestCheckpointFloorClearedThisRun ?? 0;
        return Math.Max(here, Math.Max(behind, noted));
    }

    /// <summary>Themes count from 0. For a stage without a theme, its place in the run counts.</summary>
    static int ThemeOf(StageType stage)
    {
        ThemeGroup theme = StageTypeConverter.GetThemeGroup(stage);
        if (theme != ThemeGroup.None)
            return theme - ThemeGroup.Theme1;
        int place = State?.selectedStages.IndexOf(stage) ?? -1;
        return place >= 0 ? place : ClassicSegments.Current;
    }

    /// <summary>The gems to show. Those of a repeated answer were shown the first time.</summary>
    static int GemsOf(RunClaimEventRewardResponse? answer) =>
        answer is { ok: true, rewardKind: "checkpoint", idempotent: false, grantedRewards: { } granted }
            ? granted.Sum(static reward => Math.Max(0, reward.count))
            : 0;

    void Note(int floor)
    {
        if (State is not { } run)
            return;
        run.highestCheckpointFloorClearedThisRun = Math.Max(run.highestCheckpointFloorClearedThisRun, floor);
        if (Play.Counts)
            Owe(floor);
    }
}
