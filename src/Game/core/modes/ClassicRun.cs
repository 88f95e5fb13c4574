using System.Collections;
using Audio.SFX;
using Engine;
using static EventAttemptPendingStore;

/// <summary>
/// Leads through the stages of a classic run, and pays for the bosses that were beaten when the hero falls later.
/// </summary>
public sealed class ClassicRun(GameManager game)
{
    const float HoldSeconds = 1;

    static ClassicRunState? State => SaveLoadDataManager.Instance.Progress.classicRun;

    public static void Forget()
    {
        if (State is { } run)
            run.highestCheckpointFloorClearedThisRun = 0;
    }

    /// <summary>Called when a boss has fallen. Notes him as a checkpoint if other stages follow.</summary>
    public static void NoteBoss()
    {
        if (StageManager.Instance.Segments.TryGetBossCheckpoint(out int floor))
            Note(floor);
    }

    /// <summary>Leads into the next stage. False on the last one, and in all other modes.</summary>
    public bool TryGoOn()
    {
        StageManager stages = StageManager.Instance;
        if (!stages.Segments.TryPeekNext(out StageType next))
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Note((ClassicSegments.Current + 1) * StageManager.ClassicSegmentFloorCount);
        save.BestFloors.RecordRun();
        Passage.Lead(game, () => Build(save, stages, next), HoldSeconds, onMap: next);
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        Sfx.Play(SfxId.World_FloorTransition);
        return true;
    }

    /// <summary>
    /// Called when the hero has fallen or the player has given up. Claims the rewards of the checkpoints behind him
    /// that weren't paid before.
    /// </summary>
    /// <param name="shown">The list of rewards in the result. What was paid is added to it.</param>
    public IEnumerator Co_SettleDefeat(List<RewardPopup.RewardItemData> shown)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (State is { } run && ChallengeChapterRuntime.IsAdditionalChapter(run))
        {
            yield return Co_SettleChapter(run, isWon: false, shown);
            yield break;
        }
        ToldProgress.Tell();
        int floor = FloorToPay();
        int level = EventModeData.GetModeLevel(GameModeType.Classic);
        Log.Info(
            $"[ClassicCheckpoint] claim after a defeat: segmentIndex={ClassicSegments.Current} "
                + $"bossClearedFloor={State?.highestCheckpointFloorClearedThisRun} claimFloor={floor}"
        );
        if (
            floor < 1
            || !save.HasRemainingClassicCheckpointRewards(level)
            || ModeRun.EnsureEntry(save, GameModeType.Classic) is not { } entry
        )
            yield break;
        // Until the server has answered, it is asked again.
        MarkOwed(entry, floor);
        Task<ClaimResult> claim = TryClaimAsync(entry, isWon: false, floor, tries: 1);
        yield return Co_WaitWithWheel(claim);
        int gems = claim.IsCompletedSuccessfully ? GemsOf(claim.Result.Answer) : 0;
        if (gems > 0)
            shown.Add(new(ItemIDType.StarGem, gems));
    }

    /// <summary>
    /// Settles a whole run through a challenge chapter with one claim. If the server doesn't answer, the claim is sent
    /// again when the chapter's screen opens.
    /// </summary>
    /// <inheritdoc cref="Co_SettleDefeat"/>
    public IEnumerator Co_SettleChapter(ClassicRunState run, bool isWon, List<RewardPopup.RewardItemData> shown)
    {
        if (!game.Counts)
            yield break;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (string.IsNullOrWhiteSpace(run.rewardClaimId))
        {
            run.rewardClaimId = $"challenge:{Guid.NewGuid():N}";
            save.SaveGame();
        }
        int total = ChallengeChapterRuntime.GetTotalFloors(run);
        int checkpoint = isWon ? total : Math.Min(FloorToPay(), total);
        int reached = isWon ? total : Math.Max(checkpoint, Math.Clamp(run.currentGlobalFloorIndex + 1, 1, total));
        Task<ChallengeChapterClaimResponse?> claim = ChallengeChapterProgressService.ClaimAsync(
            new()
            {
                claimId = run.rewardClaimId,
                chapterId = ChallengeChapterRuntime.GetEffectiveChapterId(run),
                challengeLevel = Math.Max(1, save.Progress.selectedEventModeLevel),
                reachedFloor1Based = reached,
                clearedCheckpointFloor = checkpoint,
                markCleared = isWon,
            }
        );
        yield return Co_WaitWithWheel(claim);
        if (claim is not { IsCompletedSuccessfully: true, Result: { ok: true } answer })
        {
            Log.Warning(
                "[ChallengeChapter] the run isn't settled yet; its chapter's screen tries again. "
                    + $"chapter={run.chapterId} claim={run.rewardClaimId} checkpoint={checkpoint}"
            );
            yield break;
        }
        shown.AddRange(GrantedThings.Of(answer.grantedRewards));
    }

    void Build(SaveLoadDataManager save, StageManager stages, StageType next)
    {
        try
        {
            stages.Segments.Advance();
            game.StageFlow_BeginNewStage(next);
            save.SaveRuntimeCheckpointAtGateway(immediate: false);
            game.StartSavedRoom();
        }
        catch (Exception problem)
        {
            Log.Error("[run] the next stage could not be built", problem);
        }
        if (!game.Stages.HasBegun)
            game.RoomFailure.Abort(0, 0, stages.GetRoom(0), "next_segment_instantiate_failed");
    }

    /// <summary>
    /// The highest checkpoint behind the hero. The noted one is saved, so a run keeps it over a break.
    /// </summary>
    int FloorToPay()
    {
        int here =
            game.CurrentRoom is { IsAlive: true, IsCleared: true }
            && StageManager.Instance.Segments.TryGetBossCheckpoint(out int floor)
                ? floor
                : 0;
        int behind = ClassicSegments.Current * StageManager.ClassicSegmentFloorCount;
        int noted = State?.highestCheckpointFloorClearedThisRun ?? 0;
        return Math.Max(here, Math.Max(behind, noted));
    }

    /// <summary>The gems to show. Those of a repeated answer were shown the first time.</summary>
    static int GemsOf(RunClaimEventRewardResponse? answer) =>
        answer is { ok: true, rewardKind: "checkpoint", idempotent: false, grantedRewards: { } granted }
            ? granted.Sum(static reward => Math.Max(0, reward.count))
            : 0;

    static void Note(int floor)
    {
        if (State is { } run)
            run.highestCheckpointFloorClearedThisRun = Math.Max(run.highestCheckpointFloorClearedThisRun, floor);
    }

    static IEnumerator Co_WaitWithWheel(Task answer)
    {
        using var wait = new SlowWait(SlowWait.UsualSeconds);
        yield return answer;
    }
}
