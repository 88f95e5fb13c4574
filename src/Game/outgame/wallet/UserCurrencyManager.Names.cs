using Engine;
using OutGame.Backend;

/// <summary>
/// The names by which others who build on this game spend and earn. Each leads to the part of the purse that does it:
/// code of the game asks that part.
/// </summary>
public partial class UserCurrencyManager
{
    AwaitedPayment Awaited => field ??= new(this);

    // The five currencies.

    /// <summary>Changes a currency at once, and tells the server later. So this also works offline.</summary>
    /// <param name="idempotencyKey">Identifies what was earned, so that it counts only once.</param>
    public bool TryModifyCurrencyLocalFirst(string currency, int delta, string reason, string? idempotencyKey) =>
        AccountItems.Find(currency, ItemPlace.Wallet) is { } known
        && Currencies.TryChangeAtOnce(known.Item, delta, reason, idempotencyKey);

    public Task<bool> RequestAddStarGemAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) =>
        Currencies.Change(ItemIDType.StarGem, amount, reason, idempotencyKey, showLoading);

    public Task<bool> RequestAddCrystalStoneAsync(
        int amount,
        string reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change(ItemIDType.CrystalStone, amount, reason, idempotencyKey, showLoading);

    public Task<bool> RequestAddStarSeedAsync(int amount, string reason, bool showLoading, string idempotencyKey) =>
        Currencies.Change(ItemIDType.StarSeed, amount, reason, idempotencyKey, showLoading);

    public Task<bool> RequestAddGrindstoneAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) =>
        Currencies.Change(ItemIDType.Grindstone, amount, reason, idempotencyKey, showLoading);

    public Task<bool> RequestAddPhantasmStoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change(ItemIDType.PhantasmStone, amount, reason, idempotencyKey, showLoading);

    /// <param name="reason">For the server's records.</param>
    public Task<bool> RequestSpendStarGemAsync(int amount, string reason) =>
        Currencies.Change(ItemIDType.StarGem, -amount, reason, key: null, showLoading: true);

    public Task<bool> RequestSpendCrystalStoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change(ItemIDType.CrystalStone, -amount, reason, idempotencyKey, showLoading);

    public Task<bool> RequestSpendStarSeedAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) =>
        Currencies.Change(ItemIDType.StarSeed, -amount, reason, idempotencyKey, showLoading);

    public Task<bool> RequestSpendGrindstoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change(ItemIDType.Grindstone, -amount, reason, idempotencyKey, showLoading);

    public Task<bool> RequestSpendPhantasmStoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change(ItemIDType.PhantasmStone, -amount, reason, idempotencyKey, showLoading);

    public Task<bool> SyncBalancesAsync(bool silent) => Currencies.Read(showLoading: !silent);

    public void ApplyBalancesSnapshotFromServer(Dictionary<string, long> balances) =>
        ApplyWalletBalancesResponse(
            new()
            {
                entries =
                [
                    .. balances.Select(static balance => new WalletBalanceEntry
                    {
                        currency = balance.Key,
                        amount = balance.Value,
                    }),
                ],
            }
        );

    /// <param name="asked">The ticket that was taken before the request. By default, the answer counts as new.</param>
    public void ApplyWalletBalancesResponse(WalletMutateCurrencyResponse response, ReadTicket? asked = null) =>
        Currencies.TakeChange(response, asked ?? RewardSettlement.CaptureReadTicket()).Watch("reading the purse");

    /// <summary>Buys something for star gems. True once it was bought, even if the answer can't be written.</summary>
    public Task<bool> PurchaseShopItemSecureAsync(string itemType, int quantity) => GemPurchase.Buy(itemType, quantity);

    // To be called after a balance was changed in the save.

    public void NotifyStarGemChanged() => Tell(ItemIDType.StarGem);

    public void NotifyCrystalStoneChanged() => Tell(ItemIDType.CrystalStone);

    public void NotifyStarSeedChanged() => Tell(ItemIDType.StarSeed);

    public void NotifyGrindstoneChanged() => Tell(ItemIDType.Grindstone);

    public void NotifyPhantasmStoneChanged() => Tell(ItemIDType.PhantasmStone);

    public void NotifyDimensionKeyChangedFromAuthority() => Tell(ItemIDType.DimensionKey);

    public void NotifyGrindstoneUpdatedFromServerCache() => RefreshCurrencyUI();

    // Keys.

    /// <param name="keyType">"golden_key", "dimension_key" or "root_key".</param>
    public bool TrySpendKeyLocalFirst(string keyType, int amount, string source) =>
        KeyKind.Find(keyType.ToLowerInvariant()) is { } kind
        && Keys.TryChangeAtOnce(kind.Item, -amount, source, key: null);

    public Task<bool> TrySpendKeyWithServerAsync(string keyType, int amount, bool showLoading) =>
        Keys.Spend(KeyOf(keyType), amount, showLoading);

    public Task<bool> AddKeyWithServerAsync(string keyType, int amount, string source, bool showLoading) =>
        Keys.Add(KeyOf(keyType), amount, source, showLoading);

    public Task<bool> RefreshKeysFromCloudAsync(bool showLoading) => Keys.Read(showLoading);

    /// <inheritdoc cref="ApplyWalletBalancesResponse"/>
    public void ApplyWalletKeyResponse(WalletKeyResponse response, ReadTicket? asked = null) =>
        Keys.TakeChange(response, asked ?? RewardSettlement.CaptureReadTicket());

    /// <inheritdoc cref="ApplyWalletBalancesResponse"/>
    public void ApplyAuthoritativeEventEntryKeyBalances(
        int goldenKey,
        int dimensionKey,
        int rootKey,
        ReadTicket? asked = null
    ) =>
        Keys.TakePresent(
            new()
            {
                [ItemIDType.GoldenKey] = goldenKey,
                [ItemIDType.DimensionKey] = dimensionKey,
                [ItemIDType.RootKey] = rootKey,
            },
            asked ?? RewardSettlement.CaptureReadTicket()
        );

    // Satiety, which runs cost.

    public int MaxSatiety => Stamina.Most;

    /// <summary>Seconds until the next point grows back; 0 if the satiety is full.</summary>
    public float RemainingRegenTime => Stamina.Countdown.SecondsLeft;
    public string? LastSpendSatietyError => Stamina.LastError;

    public bool IsKnownSatietyShortage(int cost) => Stamina.IsKnownShortage(cost);

    /// <summary>
    /// Pays for a run, which can begin at once. False if that isn't possible; <see cref="LastSpendSatietyError"/> then
    /// says why.
    /// </summary>
    /// <param name="suppressRunIdAssignment">True for a special mode, which isn't a run.</param>
    public bool TrySpendSatietyLocalFirstForRun(
        int amount,
        int selectedCharacterType,
        string reason,
        bool suppressRunIdAssignment,
        int rewardMultiplier,
        float rewardScale
    ) => Runs.TryPay(amount, selectedCharacterType, reason, suppressRunIdAssignment, rewardMultiplier, rewardScale);

    public bool SuppressRunIdAssignmentForNextSatietySpend
    {
        get => Awaited.IsNextForSpecialMode;
        set => Awaited.IsNextForSpecialMode = value;
    }

    public Task<bool> TrySpendSatietyWithServerAsync(int amount, int selectedCharacterType, bool showLoading) =>
        Awaited.Spend(amount, selectedCharacterType, showLoading);

    public bool TryAddSatietyLocalFirst(int amount, string source) => Stamina.TryAddAtOnce(amount, source);

    public Task<bool> AddSatietyWithServerAsync(int amount, string source, bool showLoading) =>
        Stamina.Add(amount, source, showLoading);

    public Task<bool> RefreshSatietyFromCloudAsync(bool showLoading) => Stamina.Read(showLoading);

    /// <inheritdoc cref="ApplyWalletBalancesResponse"/>
    public void ApplyWalletSatietyResponse(
        WalletSatietyResponse? response,
        bool acceptRunId,
        bool suppressRunIdAssignment,
        bool acceptLegacyServerIssuedSession,
        ReadTicket? asked = null
    )
    {
        ReadTicket ticket = asked ?? RewardSettlement.CaptureReadTicket();
        if (acceptRunId && !suppressRunIdAssignment)
            Runs.Take(response, ticket, acceptLegacyServerIssuedSession);
        else
            Stamina.TakeChange(response, ticket);
    }

    // Refilling satiety.

    public int DailyAdChargeCount => Server.dailyAdChargeCount;

    public int DailyGemChargeCount => Server.dailyGemChargeCount;

    public bool CanAdCharge() => Refills.AdsLeft > 0;

    public bool CanGemCharge() => Refills.GemsLeft > 0;

    /// <summary>Refills satiety after an advertisement.</summary>
    /// <param name="showLoading">Not used, since nobody has to wait.</param>
    public Task<bool> TryAdChargeSatietyWithServerAsync(int amount, bool showLoading) =>
        Task.FromResult(Refills.TryFillForAd(amount));

    public Task<bool> TryGemChargeSatietyWithServerAsync(int gemCost, int satietyAmount, bool showLoading) =>
        Refills.Buy(gemCost, satietyAmount, showLoading);

    // Reviving the hero.

    public int DailyReviveAdCount => Server.dailyReviveAdCount;

    public bool CanReviveAd() => ReviveAds.IsLeft;

    public void MarkReviveAdUsed() => ReviveAds.MarkUsed();

    /// <summary>Counts a revive for the run and for today. Always succeeds: the server is only told.</summary>
    /// <param name="showLoading">Not used, since nobody has to wait.</param>
    public Task<bool> TryUseReviveAdWithServerAsync(bool showLoading)
    {
        ReviveAds.Use();
        return Task.FromResult(true);
    }

    public void ApplyWalletReviveAdResponse(WalletReviveAdResponse response) => ReviveAds.Take(response);

    // Entering special modes for an advertisement.

    /// <summary>How often an advertisement has replaced such a key today.</summary>
    public int GetEventModeAdEntryCountForKeyType(string keyType) => AdEntries.CountOf(KeyOf(keyType));

    public bool CanUseEventModeAdEntryForMode(GameModeType mode) =>
        EventModeData.GetFirebaseKeyTypeForMode(mode) is { Length: > 0 } keyType && AdEntries.IsLeft(KeyOf(keyType));

    public Task<bool> TryConsumeEventModeAdEntryWithServerAsync(string keyType, bool showLoading) =>
        AdEntries.Use(KeyOf(keyType), showLoading);

    public bool ApplyAuthoritativeEventModeAdEntryCount(string mode, int countAfter) =>
        AdEntries.TakeExact(mode, countAfter);

    public bool CanUseEventModeAdEntryForKeyType(string? keyType) => AdEntries.IsLeft(KeyOf(keyType));

    public string BuildEventModeAdEntryDebugSummary() => AdEntries.Describe();

    /// <summary>0 for a text that names no key.</summary>
    static ItemIDType KeyOf(string? keyType) => KeyKind.Find(keyType)?.Item ?? 0;
}
