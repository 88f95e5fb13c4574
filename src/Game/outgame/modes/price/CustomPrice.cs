using Engine;
using static EventModeData;

/// <summary>
/// What others who build on this game ask for a mode without a price of its own: keys or satiety. The game spends them
/// by itself.
/// </summary>
sealed class CustomPrice(ModeEntryWish wish) : EntryPrice
{
    const string Rollback = "event_mode_entry_rollback";

    public override int Keys => Math.Max(0, wish.Entry.keyCost);

    public override string? Shortage => IsSatiety ? SatietyPurse.ShortageFor(Satiety) : new Price(Key, Keys).Shortage;

    /// <summary>What is spent, for the telemetry.</summary>
    public (string What, int Amount) Asked =>
        IsSatiety ? ("Satiety", Satiety) : (GetFirebaseKeyTypeForMode(wish.Mode), Keys);

    bool IsSatiety { get; } =
        wish.Entry.costType == ResourceCostType.SatietyOnly
        || (wish.Entry.costType == ResourceCostType.GoldenKeyOrSatiety && Purse.GoldenKey < 1);

    int Satiety => Math.Max(0, wish.Entry.satietyCost);

    ItemIDType Key => KeyOf(wish.Entry.costType)!.Value; // Whatever isn't satiety is a key.

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    internal override async Task<(ModeFee? Fee, string? Refusal)> Pay()
    {
        if (IsSatiety)
            return PaySatiety();
        string key = AccountItems.Underlined(Key);
        int keys = Math.Max(1, Keys);
        bool isSpent = await Purse.TrySpendKeyWithServerAsync(key, keys, showLoading: true);
        return isSpent ? (new(key, keys) { GiveBack = () => GiveBackKeys(key, keys) }, "") : (null, "");
    }

    (ModeFee?, string?) PaySatiety()
    {
        bool isSpent = Purse.TrySpendSatietyLocalFirstForRun(
            Satiety,
            (int)GameManager.Instance.currentPlayerType,
            "event_mode_entry",
            suppressRunIdAssignment: true,
            rewardMultiplier: 1,
            rewardScale: 1
        );
        return isSpent ? (new() { GiveBack = GiveBackSatiety }, "") : (null, "ERR_NOT_ENOUGH_SATIETY");
    }

    Task GiveBackSatiety()
    {
        Purse.TryAddSatietyLocalFirst(Satiety, Rollback);
        return Task.CompletedTask;
    }

    async Task GiveBackKeys(string key, int keys)
    {
        bool isGiven = await Purse.AddKeyWithServerAsync(key, keys, Rollback, showLoading: false);
        if (isGiven)
            return;
        // A mail brings the keys once the server can be reached. The id makes sure that there is only one for each
        // entry.
        string id = SaveLoadDataManager.Instance.Progress.pendingEventRefundAttemptId is { Length: > 0 } known
            ? known
            : $"eventRefund:{Guid.NewGuid():N}";
        bool isMailed = await MailService.SendEventModeKeyRefundMailAsync(wish.Mode, key, keys, wish.Level, id);
        if (!isMailed)
            Log.Error($"[modes] {keys} {key} could not be given back");
    }
}
