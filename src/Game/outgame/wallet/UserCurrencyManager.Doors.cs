using Engine;
using OutGame.Backend;

/// <summary>The names by which others spend and earn. Each leads to the part of the purse that does it.</summary>
public partial class UserCurrencyManager
{
    // The five currencies.

    /// <summary>Changes a currency now. The server learns of it later, so this also works without a network.</summary>
    /// <param name="currency">"StarGem", "CrystalStone", "StarSeed", "Grindstone" or "PhantasmStone".</param>
    /// <param name="idempotencyKey">Names what is earned, if it could be earned twice by mistake.</param>
    public bool TryModifyCurrencyLocalFirst(string currency, int delta, string reason, string? idempotencyKey) =>
        Currencies.TryChangeAtOnce(currency, delta, reason, idempotencyKey);

    public Task<bool> RequestAddCrystalStoneAsync(
        int amount,
        string reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("CrystalStone", amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestAddStarSeedAsync(int amount, string reason, bool showLoading, string idempotencyKey) =>
        Currencies.Change("StarSeed", amount, reason, showLoading, idempotencyKey);

    /// <summary>Spends star gems. False, and nothing is taken, when there are too few or the server is away.</summary>
    /// <param name="reason">For those who read the books.</param>
    public Task<bool> RequestSpendStarGemAsync(int amount, string reason) =>
        Currencies.Change("StarGem", -amount, reason, showLoading: true, null);

    public Task<bool> SyncBalancesAsync(bool silent) => Currencies.Read(showLoading: !silent);

    public void ApplyBalancesSnapshotFromServer(Dictionary<string, long> balances) => Currencies.TakeExact(balances);

    /// <param name="asked">When the question was sent, if anybody knows.</param>
    public void ApplyWalletBalancesResponse(
        WalletMutateCurrencyResponse response,
        RewardSettlement.ReadTicket? asked = null
    ) => Currencies.Take(response, asked ?? RewardSettlement.CaptureReadTicket()).Watch("reading the purse");

    /// <summary>Buys something for star gems. True when it was bought, whatever becomes of the answer.</summary>
    public Task<bool> PurchaseShopItemSecureAsync(string itemType, int quantity) => GemPurchase.Buy(itemType, quantity);

    // Keys.

    /// <param name="keyType">"golden_key", "dimension_key" or "root_key".</param>
    public bool TrySpendKeyLocalFirst(string keyType, int amount, string source) =>
        Keys.TrySpendAtOnce(keyType, amount, source);

    public Task<bool> TrySpendKeyWithServerAsync(string keyType, int amount, bool showLoading) =>
        Keys.Spend(keyType, amount, showLoading);

    public Task<bool> AddKeyWithServerAsync(string keyType, int amount, string source, bool showLoading) =>
        Keys.Add(keyType, amount, source, showLoading);

    public Task<bool> RefreshKeysFromCloudAsync(bool showLoading) => Keys.Read(showLoading);

    /// <inheritdoc cref="ApplyWalletBalancesResponse"/>
    public void ApplyWalletKeyResponse(WalletKeyResponse response, RewardSettlement.ReadTicket? asked = null) =>
        Keys.Take(response, asked ?? RewardSettlement.CaptureReadTicket());

    public void ApplyAuthoritativeEventEntryKeyBalances(int goldenKey, int dimensionKey, int rootKey) =>
        Keys.TakeExact(goldenKey, dimensionKey, rootKey);

    // Satiety, which each run costs.

    public int Satiety => Server.satiety;
    public int MaxSatiety => Stamina.Most;
    public float SatietyRegenSeconds => satietyRegenMinutes * 60;

    /// <summary>Seconds until the next point; 0 while none grows.</summary>
    public float RemainingRegenTime => Stamina.Countdown.SecondsLeft;
    public string? LastSpendSatietyError => Stamina.LastError;

    public bool IsKnownSatietyShortage(int cost) => Stamina.IsKnownShortage(cost);

    /// <summary>
    /// The run may begin at once when it was paid; otherwise <see cref="LastSpendSatietyError"/> says why.
    /// </summary>
    /// <param name="suppressRunIdAssignment">True when it pays for a special mode.</param>
    public bool TrySpendSatietyLocalFirstForRun(
        int amount,
        int selectedCharacterType,
        string reason,
        bool suppressRunIdAssignment,
        int rewardMultiplier,
        float rewardScale
    ) =>
        Stamina.TrySpendAtOnce(
            amount,
            selectedCharacterType,
            reason,
            suppressRunIdAssignment,
            rewardMultiplier,
            rewardScale
        );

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
        RewardSettlement.ReadTicket? asked = null
    ) =>
        Stamina.Take(
            response,
            asked ?? RewardSettlement.CaptureReadTicket(),
            acceptRunId && !suppressRunIdAssignment,
            acceptLegacyServerIssuedSession
        );

    // Filling up.

    public bool CanAdCharge() => Refills.AdsLeft > 0;

    public bool CanGemCharge() => Refills.GemsLeft > 0;

    public Task<bool> TryGemChargeSatietyWithServerAsync(int gemCost, int satietyAmount, bool showLoading) =>
        Refills.Buy(gemCost, satietyAmount, showLoading);

    // Getting up again.

    public bool CanReviveAd() => Revives.IsLeft;

    public void MarkReviveAdUsed() => Revives.MarkUsed();

    static ReviveAds Revives => new(SaveLoadDataManager.Instance);

    /// <summary>Counts a revive for the run and for the day. The revive stands, whatever comes of it.</summary>
    /// <param name="showLoading">Changes nothing: nobody has to wait.</param>
    public Task<bool> TryUseReviveAdWithServerAsync(bool showLoading)
    {
        MarkReviveAdUsed();
        UpdateLastSaveTime();
        Revives.Count();
        return Task.FromResult(true);
    }

    public void ApplyWalletReviveAdResponse(WalletReviveAdResponse response) => Revives.Take(response);

    // Special modes that were entered for an advertisement.

    /// <summary>How often a mode of those keys was entered for an advertisement today.</summary>
    public int GetEventModeAdEntryCountForKeyType(string keyType) => AdEntries.CountOf(keyType);

    public bool CanUseEventModeAdEntryForMode(GameModeType mode) =>
        EventModeData.GetFirebaseKeyTypeForMode(mode) is { Length: > 0 } keyType && AdEntries.IsLeft(keyType);

    public Task<bool> TryConsumeEventModeAdEntryWithServerAsync(string keyType, bool showLoading) =>
        AdEntries.Use(keyType, showLoading);

    public bool ApplyAuthoritativeEventModeAdEntryCount(string mode, int countAfter) =>
        AdEntries.TakeExact(mode, countAfter);
}
