using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Filling up for an advertisement or for gems, so often a day. Gems are taken in one step and fill in another; what
/// was begun stands on the disk before the first one leaves, so that gems which were taken fill, whatever happens
/// between the two. Preserved food fills as often as there is some.
/// </summary>
public sealed class SatietyRefills(UserCurrencyManager purse)
{
    public const string PreservedFood = "item_preserved_food";

    const string Advertisement = "ad",
        Gems = "gem",
        Chocolate = "item_chocolate",
        Reason = "SatietyCharge",
        NoteKey = "SatietyCharge.Begun.";
    const long DoubtMs = 600_000;

    bool _isBuying;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static KeyValueStore Store => Game.Of<KeyValueStore>();

    /// <summary>Whether satiety from this source may go beyond the maximum.</summary>
    public static bool IsRefill(string source) => source is Advertisement or Gems or PreservedFood or Chocolate;

    public static GainRule ForAd => RuleOf(Advertisement);
    public static GainRule ForGems => RuleOf(Gems);
    public static GainRule ForPreservedFood => RuleOf(PreservedFood);

    // Both counts ignore the day: on a new one, the next answer of the server sets them back.
    public int AdsLeft => Math.Max(0, ForAd.TimesADay - Save.Server.dailyAdChargeCount);
    public int GemsLeft => Math.Max(0, ForGems.TimesADay - Save.Server.dailyGemChargeCount);

    /// <summary>Whether gems may have been taken that have filled nothing yet.</summary>
    public bool IsBegun => Begun(AuthRuntimeContext.Uid) is not null;

    /// <summary>
    /// Takes the food and fills up, both at once; the server learns of them later. Food that doesn't fill is given
    /// back.
    /// </summary>
    public static bool TryEatPreservedFood(int count, string reason)
    {
        const string Food = "preservedFood";
        // The server's answer to a chocolate tells how full he is, and would forget this meal.
        if (TimedChocolateService.IsBusy || TimedChocolateService.HasPendingRequest)
            return false;
        ItemManager bag = ItemManager.Instance;
        if (!bag.TryAdjustPersistentCurrencyLocalFirst(Food, -count, reason, null))
            return false;
        if (
            UserCurrencyManager.Instance.TryAddSatietyLocalFirst(
                (int)Math.Min(int.MaxValue, (long)ForPreservedFood.gives * count),
                PreservedFood
            )
        )
            return true;
        bag.TryAdjustPersistentCurrencyLocalFirst(Food, count, reason + "_rollback", null);
        return false;
    }

    /// <summary>Fills up at once; the server learns of it later.</summary>
    public bool TryFillForAd(int amount)
    {
        if (AdsLeft < 1 || !purse.Stamina.TryAddAtOnce(amount, Advertisement))
            return false;
        Save.Server.lastSatietyChargeDate = DailyResetPolicy.DayKey();
        Save.Server.dailyAdChargeCount++;
        purse.RefreshCurrencyUI();
        return true;
    }

    /// <summary>
    /// Fills up for gems. False when nothing was filled; gems that were paid all the same fill later.
    /// </summary>
    public async Task<bool> Buy(int gems, int amount, bool showLoading)
    {
        if (_isBuying || GemsLeft < 1 || AuthRuntimeContext.Uid is not { Length: > 0 } uid)
            return false;
        _isBuying = true;
        try
        {
            // A player who has paid before and got nothing gets that first.
            if (Begun(uid) is { } before)
            {
                bool? isFilled = await Fill(uid, before, showLoading);
                if (isFilled != false)
                    return isFilled == true;
            }
            // When the server has refused to fill, the payment may still be on its way. Then the same keys are used
            // again.
            Note note = Begun(uid)
                ?? new()
                {
                    payKey = PurseCalls.NewKey,
                    fillKey = PurseCalls.NewKey,
                    amount = amount,
                    atMs = DailyResetPolicy.NowUtcMs,
                };
            Store.SetText(NoteKey + uid, Game.Own<WireJson>().Write(note));
            if (!Store.Flush())
                return false;
            bool isPaid = await purse.Currencies.Change("StarGem", -gems, Reason, showLoading, note.payKey);
            return isPaid && await FillPaid(uid, note, showLoading);
        }
        finally
        {
            _isBuying = false;
        }
    }

    /// <summary>Asks for what was begun and never answered. The server knows whether it was paid.</summary>
    public async Task Settle()
    {
        if (_isBuying || AuthRuntimeContext.Uid is not { Length: > 0 } uid || Begun(uid) is not { } note)
            return;
        _isBuying = true;
        try
        {
            await Fill(uid, note, showLoading: false);
        }
        finally
        {
            _isBuying = false;
        }
    }

    public void Take(WalletSatietyResponse answer)
    {
        ServerAuthorityData server = Save.Server;
        // The server may not have heard of today's advertisements yet.
        int untold = UntoldChanges.Count(static item =>
            item.type == QueueItemType.WalletAddSatiety
            && item.idempotencyKey.StartsWith($"addSatietyLocal:{Advertisement}:", StringComparison.Ordinal)
        );
        server.dailyAdChargeCount = answer.dailyAdChargeCount + untold;
        server.dailyGemChargeCount = answer.dailyGemChargeCount;
        if (!string.IsNullOrEmpty(answer.lastSatietyChargeDate))
            server.lastSatietyChargeDate = answer.lastSatietyChargeDate;
    }

    async Task<bool> FillPaid(string uid, Note note, bool showLoading)
    {
        bool? isFilled = await Fill(uid, note, showLoading);
        if (isFilled is not null)
            return isFilled.Value;
        if (!purse.Stamina.TryAddAtOnce(note.amount, Gems, note.fillKey))
            return false;
        // From here on the queue asks for it.
        bool isKept = await DurableOutboundQueue.PersistAsync();
        if (isKept)
            Forget(uid);
        return true;
    }

    /// <summary>Asks for the filling that belongs to a payment. Null without an answer.</summary>
    async Task<bool?> Fill(string uid, Note note, bool showLoading)
    {
        bool? isFilled = await purse.Stamina.Add(note.amount, Gems, note.fillKey, showLoading);
        // A payment may arrive late, but not that late.
        bool wasNeverPaid = isFilled == false && Math.Abs(DailyResetPolicy.NowUtcMs - note.atMs) > DoubtMs;
        if (wasNeverPaid || isFilled == true)
            Forget(uid);
        return isFilled;
    }

    static Note? Begun(string uid)
    {
        if (Store.GetText(NoteKey + uid) is not { Length: > 0 } text)
            return null;
        try
        {
            return Game.Own<WireJson>().Read<Note>(text);
        }
        catch (WireJsonException problem)
        {
            Log.Warning($"[wallet] a refill that was begun can't be read: {problem.Message}");
            return null;
        }
    }

    static void Forget(string uid)
    {
        Store.Delete(NoteKey + uid);
        Store.Flush();
    }

    static GainRule RuleOf(string source) =>
        UserCurrencyManager.Rules.gains.First(rule => rule.Fits(UntoldChanges.Satiety, source));

    sealed class Note
    {
        public string payKey = "",
            fillKey = "";
        public int amount;

        /// <summary>When the refill was begun, in milliseconds since 1970.</summary>
        public long atMs;
    }
}
