using Engine;

/// <summary>Pays for a special mode and enters it, for developers and for bots.</summary>
public static class ModeTrial
{
    const int MostRaiders = 3;

    /// <summary>Those with a map of their own, and the old challenge.</summary>
    public static IEnumerable<GameModeType> Modes => (StageManager.InstanceOrNone?.specialMapRegistry?.Entries ?? []).Where(map => map.Validate(out _)).Select(map => map.gameMode).Prepend(GameModeType.Classic);

    /// <summary>In keys, for modes that the server is paid for.</summary>
    public static int PriceOf(GameModeType mode, int multiplier) =>
        SpecialDungeonEntryMultiplier.SupportsX4AdSlotPricing(mode) ? EventModeData.GetCostForMode(mode).keyCost * SpecialDungeonEntryMultiplier.GetKeyCostForRewardMultiplier(multiplier, mode) : 0;

    /// <returns>Why it didn't work; null when the run begins.</returns>
    public static async Task<string?> Enter(GameModeType mode, int level, int multiplier)
    {
        if (GameManager.Instance is not { } game || SaveLoadDataManager.Instance is not { } save || StageManager.Instance is not { } stages) return "not_ready";
        if (!game.CanStartSpecialModeFromLobby(mode, out string failure)) return failure;
        string key = EventModeData.GetFirebaseKeyTypeForMode(mode);
        int price = PriceOf(mode, multiplier);
        EventAttemptPendingStore.PendingEventAttempt? paid = null;
        if (price > 0)
        {
            paid = EventAttemptPendingStore.GetOrCreateV2BeginIntent($"{mode}", level, multiplier, key, price, entryViaDailyAdSlot: false);
            EventAttemptPendingStore.V2BeginAttemptResult answer = await EventAttemptPendingStore.TryBeginV2Async(paid);
            if (answer.response?.keyBalances is { } keys) UserCurrencyManager.Instance?.ApplyAuthoritativeEventEntryKeyBalances(keys.goldenKey, keys.dimensionKey, keys.rootKey);
            if (answer.disposition != EventAttemptPendingStore.V2BeginDisposition.Success) return answer.error ?? $"{answer.disposition}";
            UserCurrencyManager.Instance?.ApplyAuthoritativeEventModeAdEntryCount($"{mode}", answer.response?.dailyEventModeAdEntryCountAfter ?? -1);
            EventAttemptPendingStore.MarkV2RunStarted(paid.attemptId);
        }
        Prepare(mode, save, stages);
        if (!game.TryStartSpecialModeFromLobby(mode, multiplier, level, paid is null ? "" : key, paid is null ? 0 : price))
        {
            if (paid is not null) await EventAttemptPendingStore.TryRefundV2Async(paid.attemptId, "failure");
            return "refused";
        }
        save.Progress.currentEventAttemptId = paid?.attemptId
            // Waves and raids tell of themselves.
            ?? (mode is GameModeType.TrialOfBlasphemer or GameModeType.BorderBlockade ? "" : EventAttemptPendingStore.BeginNewAttempt($"{mode}", level, multiplier, "", 0, entryViaDailyAdSlot: false));
        return null;
    }

    static void Prepare(GameModeType mode, SaveLoadDataManager save, StageManager stages)
    {
        if (mode == GameModeType.Classic) stages.Segments.Prepare(forceReset: true);
        if (mode == GameModeType.TrialOfBlasphemer) save.Progress.selectedWaveModeChapterId = Game.Of<Content>().All<WaveModeChapterDefinition>().First().ChapterId;
        if (mode == GameModeType.BorderBlockade) BorderBlockadeService.PendingRun = new()
        {
            config = Game.Of<Content>().All<BorderBlockadeSeasonConfig>().First(),
            party = [.. save.Server.characterProgress.Where(static hero => hero.isUnlocked).Take(MostRaiders).Select(static hero => hero.type)],
        };
    }
}
