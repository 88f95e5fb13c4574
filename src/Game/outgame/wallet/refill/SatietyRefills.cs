using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Refills satiety: for an advertisement or for gems a few times a day, or with preserved food as long as the player
/// has some. A refill for gems takes two requests: one takes the gems, the other adds the satiety. So a note is written
/// to the disk before the first one. If the second one fails or the game is closed between them, the note makes sure
/// that the player still gets what he has paid for.
/// </summary>
public sealed class SatietyRefills(UserCurrencyManager purse)
{
    public const string PreservedFood = "item_preserved_food";

    const string Advertisement = "ad",
        Gems = "gem",
        Chocolate = "item_chocolate",
        Reason = "SatietyCharge",
        NoteKey = "SatietyCharge.Begun.";

    /// <summary>For how long a payment without an answer may still reach the server.</summary>
    const long DoubtMs = 600_000;

    bool _isBuying;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Whether satiety from this source may go beyond the maximum.</summary>
    public static bool IsRefill(string source) => source is Advertisement or Gems or PreservedFood or Chocolate;

    public static GainRule ForAd => RuleOf(Advertisement);
    public static GainRule ForGems => RuleOf(Gems);
    public static GainRule ForPreservedFood => RuleOf(PreservedFood);

    /// <summary>
    /// False from midnight on until the server has told the counts of the new day. Until then the old ones hold.
    /// </summary>
    public static bool AreOfToday => Save.Server.lastSatietyChargeDate == DailyResetPolicy.DayKey();

    public int AdsLeft => Math.Max(0, ForAd.TimesADay - Save.Server.dailyAdChargeCount);
    public int GemsLeft => Math.Max(0, ForGems.TimesADay - Save.Server.dailyGemChargeCount);

    /// <summary>Whether the player may have paid gems for a refill that he hasn't got yet.</summary>
    public bool IsBegun => Begun(AuthRuntimeContext.Uid) is not null;

    /// <summary>
    /// Eats preserved food. Both the food and the satiety change at once, and the server is told later. If the satiety
    /// can't be added, the food is given back.
    /// </summary>
    public static bool TryEatPreservedFood(int count, string reason)
    {
        // While a chocolate is being eaten, the server's answer to that would replace the satiety, without this food.
        if (TimedChocolateService.IsBusy || TimedChocolateService.HasPendingRequest)
            return false;
        CollectedGoods food = Game.Own<CollectedGoods>();
        if (!food.TryChangeAtOnce(ItemIDType.PreservedFood, -count, reason, key: null))
            return false;
        if (
            UserCurrencyManager.Instance.Stamina.TryAddAtOnce(
                (int)Math.Min(int.MaxValue, (long)ForPreservedFood.gives * count),
                PreservedFood
            )
        )
            return true;
        food.TryChangeAtOnce(ItemIDType.PreservedFood, count, reason + "_rollback", key: null);
        return false;
    }

    /// <summary>Refills after an advertisement. The satiety changes at once, and the server is told later.</summary>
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
    /// Refills for gems. If this fails although the gems were taken, the player gets the satiety later.
    /// </summary>
    public async Task<bool> Buy(int gems, int amount, bool showLoading)
    {
        if (_isBuying || GemsLeft < 1 || AuthRuntimeContext.Uid is not { Length: > 0 } uid)
            return false;
        _isBuying = true;
        try
        {
            // If an earlier refill may have been paid for but not given, it comes first.
            if (Begun(uid) is { } before)
            {
                bool? isFilled = await Finish(uid, before, showLoading);
                if (isFilled == true)
                    return true;
                // Without an answer, nobody knows whether it was paid for. So nothing new is bought.
                if (isFilled is null)
                    return false;
            }
            // The server has refused the earlier refill, so it wasn't paid for. But that payment may still arrive: as
            // long as the note exists, the new one uses the same keys, so the player can't pay twice.
            Note note = Begun(uid)
                ?? new()
                {
                    payKey = PurseCalls.NewKey,
                    fillKey = PurseCalls.NewKey,
                    amount = amount,
                    atMs = DailyResetPolicy.NowUtcMs,
                };
            if (!StoredJson.Write(NoteKey + uid, note))
                return false;
            bool isPaid = await purse.Currencies.Change(ItemIDType.StarGem, -gems, Reason, note.payKey, showLoading);
            return isPaid && await FillPaid(uid, note, showLoading);
        }
        finally
        {
            _isBuying = false;
        }
    }

    /// <summary>Finishes an earlier refill. The server knows whether it was paid for.</summary>
    /// <returns>Whether it has filled. Null as long as nobody knows.</returns>
    public async Task<bool?> Settle()
    {
        if (_isBuying)
            return null;
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid || Begun(uid) is not { } note)
            return false;
        _isBuying = true;
        try
        {
            return await Finish(uid, note, showLoading: false);
        }
        finally
        {
            _isBuying = false;
        }
    }

    /// <summary>Takes over how often the player has refilled today.</summary>
    public void Take(WalletSatietyResponse answer)
    {
        ServerAuthorityData server = Save.Server;
        // The server may not know yet of all refills after advertisements today.
        int untold = UntoldChanges.Count(item =>
            item.type == QueueItemType.WalletAddSatiety
            && item.idempotencyKey.StartsWith($"addSatietyLocal:{Advertisement}:", StringComparison.Ordinal)
            && item.IsOfToday()
        );
        server.dailyAdChargeCount = answer.dailyAdChargeCount + untold;
        server.dailyGemChargeCount = answer.dailyGemChargeCount;
        if (answer.lastSatietyChargeDate.Length > 0)
            server.lastSatietyChargeDate = answer.lastSatietyChargeDate;
    }

    /// <summary>Adds the satiety for gems that were just paid, even if the server doesn't answer.</summary>
    async Task<bool> FillPaid(string uid, Note note, bool showLoading)
    {
        bool? isFilled = await Fill(uid, note, showLoading);
        if (isFilled is not null)
            return isFilled.Value;
        if (!purse.Stamina.TryAddAtOnce(note.amount, Gems, note.fillKey))
            return false;
        // Once the queue is on the disk, it tells the server, and the note is no longer needed.
        bool isKept = await DurableOutboundQueue.PersistAsync();
        if (isKept)
            Forget(uid);
        return true;
    }

    /// <summary>
    /// Finishes an earlier refill. Nobody may have heard yet that its gems were taken, so they are read, too.
    /// </summary>
    async Task<bool?> Finish(string uid, Note before, bool showLoading)
    {
        bool? isFilled = await Fill(uid, before, showLoading);
        if (isFilled == true)
            purse.Currencies.Read().Watch("reading the purse");
        return isFilled;
    }

    /// <summary>Asks the server for the satiety that was paid for. Null if it doesn't answer.</summary>
    async Task<bool?> Fill(string uid, Note note, bool showLoading)
    {
        long age = DailyResetPolicy.NowUtcMs - note.atMs;
        int secondsAgo = (int)Math.Clamp(age / 1000, 0, int.MaxValue);
        bool? isFilled = await purse.Stamina.Add(note.amount, Gems, note.fillKey, showLoading, secondsAgo);
        // A refusal means that the server has no payment. After ten minutes, none will arrive any more.
        bool wasNeverPaid = isFilled == false && Math.Abs(age) > DoubtMs;
        if (wasNeverPaid || isFilled == true)
            Forget(uid);
        return isFilled;
    }

    /// <summary>The note of a refill that was begun and not finished.</summary>
    static Note? Begun(string uid) => StoredJson.Read<Note>(NoteKey + uid);

    static void Forget(string uid) => StoredJson.Delete(NoteKey + uid);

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
