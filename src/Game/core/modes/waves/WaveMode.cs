using System.Collections;
using Engine;

/// <summary>
/// Two rooms full of waves and a boss behind them. <see cref="WaveModeManager"/> leads through them. Each level pays
/// for its first victory only.
/// </summary>
sealed class WaveMode : SpecialMode
{
    public override bool OffersLevels => true;
    public override bool ClaimsByItself => true;
    public override int? FoeSightRange => 20;
    public override bool ShowsWholeRooms => true;

    /// <summary>Foes that were called bring none, and here all are.</summary>
    public override bool ShowsKarma => false;

    public override PopupUI EntryPopup => Popups.Get<WaveModeConfirmPopupUI>();

    /// <summary>It is open as soon as there is a chapter to enter.</summary>
    public override int FromStage => FirstChapter.UnlockCondition!.RequiredNormalStageNumber; // Content must have it.

    public override string BestLine =>
        Game.Of<Texts>().Format("modes.level", WaveModeProgressCache.GetMaxUnlockedLevel(FirstChapter));

    /// <summary>What the server is asked for a victory in this run; null when it doesn't count.</summary>
    static WaveModeClaimRequest? Claim =>
        Play.Counts && Save.ActiveRun.runId.Length > 0
            ? new()
            {
                claimId = "wave:" + Save.ActiveRun.runId,
                chapterId = Save.Progress.selectedWaveModeChapterId,
                challengeLevel = Save.Progress.selectedEventModeLevel,
                markCleared = true,
            }
            : null;

    static WaveModeChapterDefinition FirstChapter => WaveModeConfirmPopupUI.Chapters[0];

    public override Task ReadProgress() => WaveModeConfirmPopupUI.RefreshServerProgressAsync();

    public override event Action? ProgressChanged
    {
        add => WaveModeProgressCache.Changed += value;
        remove => WaveModeProgressCache.Changed -= value;
    }

    public override IEnumerable<RoomPrefabEntry> ChooseRooms(SpecialMapRegistry.Entry map)
    {
        if (map.roomCount != WaveRules.Floors)
            throw new InvalidOperationException($"[WaveMode] the map must have {WaveRules.Floors} rooms.");
        if (
            WaveModeManager.Instance.GetSelectedStage() is { } level
            && level.ResolveWaveRoomEntry(map.roomDatabase, 0) is { } first
            && level.ResolveWaveRoomEntry(map.roomDatabase, 1) is { } second
            && level.ResolveBossRoomEntry(map.roomDatabase) is { } boss
        )
            return [first, second, boss];
        throw new InvalidOperationException("[WaveMode] the map lacks a room that the chosen level names.");
    }

    /// <summary>Its levels alone make foes stronger.</summary>
    public override (float Health, float Attack) GrowthOn(FloorGrowth floors) => (0, 0);

    public override bool IsWon() => Play.CurrentRoom is { IsWaveBossRoom: true };

    public override List<RewardPopup.RewardItemData> Prize() =>
        WaveModeManager.Instance.GetSelectedStage() is { } level
        && !WaveModeProgressCache.HasClaimedReward(Save.Progress.selectedWaveModeChapterId, level.Level)
            ?
            [
                .. level.FirstClearRewards.Select(static reward => new RewardPopup.RewardItemData(
                    reward.itemType,
                    reward.amount
                )),
            ]
            : [];

    public override void BossFell()
    {
        if (Claim is { } won)
            WaveModeProgressService.Keep(won);
    }

    /// <summary>A claim without an answer is sent again, at the next start at the latest.</summary>
    public override IEnumerator Co_Pay(ModeResult result)
    {
        if (Claim is not { } won)
            yield break;
        Task<WaveModeClaimResponse?> claim = WaveModeProgressService.ClaimClearAsync(won);
        yield return Wait.Ended(claim, ModeResult.LongestWaitSeconds);
        if (claim.IsCompletedSuccessfully)
            result.Rewards.AddRange(WaveModeProgressService.GetDisplayRewards(claim.Result));
    }

    public override IEnumerator Co_GiveBack(ModeLoss loss, ModeResult result)
    {
        // He may have given up after the boss has fallen.
        if (Claim is { } won)
            WaveModeProgressService.Forget(won);
        return base.Co_GiveBack(loss, result);
    }
}
