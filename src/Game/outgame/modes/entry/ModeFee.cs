using Engine;
using static EventAttemptPendingStore;
using static EventModeData;

/// <summary>The price that was paid for an entry, and how it comes back.</summary>
sealed class ModeFee
{
    const string Rollback = "event_mode_entry_rollback";

    readonly ModeEntryWish _wish;
    readonly PendingEventAttempt? _attempt;
    readonly int _satiety;

    ModeFee(ModeEntryWish wish, string key = "", int keys = 0, int satiety = 0, PendingEventAttempt? attempt = null)
    {
        _wish = wish;
        Key = key;
        Keys = keys;
        _satiety = satiety;
        _attempt = attempt;
    }

    /// <summary>The kind of key that the player gets back for a lost run, also when the entry was free.</summary>
    public string Key { get; }
    public int Keys { get; }

    /// <summary>The entry's id in the server's books; null when the server hasn't charged it.</summary>
    public string? AttemptId => _attempt?.attemptId;

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <returns>The fee is null when nothing was paid. Then the refusal says why.</returns>
    public static async Task<(ModeFee? Fee, string Refusal)> Pay(ModeEntryWish wish)
    {
        if (wish.IsPaidByServer)
            return await PayServer(wish);
        if (wish.IsFree)
            return await PayWithAdvertisement(wish);
        if (wish.Entry.costType == ResourceCostType.None)
            return (new(wish), "");
        if (wish.IsPaidWithSatiety)
            return PayWithSatiety(wish);
        string key = AccountItems.Underlined(KeyOf(wish.Entry.costType)!.Value); // All other prices are keys.
        int keys = Math.Max(1, wish.Keys);
        bool isSpent = await Purse.TrySpendKeyWithServerAsync(key, keys, showLoading: true);
        return isSpent ? (new(wish, key, keys), "") : (null, "");
    }

    /// <summary>Called when the run couldn't begin.</summary>
    public async Task GiveBack()
    {
        if (_attempt is not null)
            await TryRefundV2Async(_attempt.attemptId, EntryRefund.Failure);
        else if (_satiety > 0)
            Purse.TryAddSatietyLocalFirst(_satiety, Rollback);
        else if (Keys > 0)
            await GiveBackKeys();
    }

    async Task GiveBackKeys()
    {
        bool isGiven = await Purse.AddKeyWithServerAsync(Key, Keys, Rollback, showLoading: false);
        if (isGiven)
            return;
        // A mail brings the keys once the server can be reached. The id makes sure that there is only one for each
        // entry.
        string id = SaveLoadDataManager.Instance.Progress.pendingEventRefundAttemptId is { Length: > 0 } known
            ? known
            : $"eventRefund:{Guid.NewGuid():N}";
        bool isMailed = await MailService.SendEventModeKeyRefundMailAsync(_wish.Mode, Key, Keys, _wish.Level, id);
        if (!isMailed)
            Log.Error($"[modes] {Keys} {Key} could not be given back");
    }

    /// <summary>Uses today's free entry of a mode that the server doesn't charge by itself.</summary>
    static async Task<(ModeFee?, string)> PayWithAdvertisement(ModeEntryWish wish)
    {
        bool isUsed = await Purse.TryConsumeEventModeAdEntryWithServerAsync(
            GetFirebaseKeyTypeForMode(wish.Mode),
            showLoading: true
        );
        string key = GetCanonicalEntryKeyTypeForMode(wish.Mode);
        return isUsed ? (new(wish, key, key.Length > 0 ? 1 : 0), "") : (null, "ERR_LIMIT_REACHED");
    }

    static (ModeFee?, string) PayWithSatiety(ModeEntryWish wish)
    {
        int satiety = Math.Max(0, wish.Entry.satietyCost);
        bool isSpent = Purse.TrySpendSatietyLocalFirstForRun(
            satiety,
            (int)GameManager.Instance.currentPlayerType,
            "event_mode_entry",
            suppressRunIdAssignment: true,
            rewardMultiplier: 1,
            rewardScale: 1
        );
        return isSpent ? (new(wish, satiety: satiety), "") : (null, "ERR_NOT_ENOUGH_SATIETY");
    }

    static async Task<(ModeFee?, string)> PayServer(ModeEntryWish wish)
    {
        PendingEventAttempt attempt = GetOrCreateV2BeginIntent(
            $"{wish.Mode}",
            wish.Level,
            wish.Multiplier,
            GetFirebaseKeyTypeForMode(wish.Mode),
            wish.Keys,
            wish.IsFree
        );
        V2BeginAttemptResult result = await TryBeginV2Async(attempt);
        // The answer has the balances even when it is a refusal.
        if (result.response is { } told)
        {
            if (told.keyBalances is { } keys)
                Purse.ApplyAuthoritativeEventEntryKeyBalances(keys.goldenKey, keys.dimensionKey, keys.rootKey);
            Purse.ApplyAuthoritativeEventModeAdEntryCount(told.mode, told.dailyEventModeAdEntryCountAfter);
        }
        if (result is { disposition: V2BeginDisposition.Success, response: { } paid })
            return (new(wish, paid.entryCostType, paid.entryCostAmount, attempt: attempt), "");
        Log.Warning(
            $"[EventModeConfirmPopup][EntryRefundV2] begin blocked mode={wish.Mode} dailyAd={wish.IsFree} "
                + $"attempt={attempt.attemptId} disposition={result.disposition} error={result.error}"
        );
        return (null, result.error ?? "");
    }
}
