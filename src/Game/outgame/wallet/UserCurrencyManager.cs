using Engine;
using OutGame.Backend;

/// <summary>
/// The purse of the account: what the server last confirmed, with what this device has changed since then. How each
/// part of it is changed stands in <see cref="CurrencyPurse"/>, <see cref="KeyPurse"/> and <see cref="SatietyPurse"/>.
/// </summary>
public class UserCurrencyManager : Singleton<UserCurrencyManager>
{
    /// <summary>The most satiety that grows by itself, until the server tells another number.</summary>
    public int baseSatiety = 50;

    /// <summary>The same with the membership of fullness.</summary>
    public int fullnessBonusSatiety = 80;
    public float satietyRegenMinutes = 5;

    public UserCurrencyManager()
    {
        Currencies = new(this);
        Keys = new(this);
        AdEntries = new(this);
        Stamina = new(this);
        Refills = new(this);
    }

    public CurrencyPurse Currencies { get; }
    public KeyPurse Keys { get; }
    public AdEntries AdEntries { get; }
    public SatietyPurse Stamina { get; }
    public SatietyRefills Refills { get; }

    /// <summary>Prices and limits, as the server knows them too.</summary>
    public static Economy Rules => Game.Of<Content>().Get<Economy>(Economy.ResourceName);
    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;

    public int StarGem => Server.starGem;
    public int StarSeed => Server.starSeed;
    public int Grindstone => Server.grindstone;
    public int PhantasmStone => Server.phantasmStone;
    public int GoldenKey => Server.goldenKey;
    public int DimensionKey => Server.dimensionKey;
    public int RootKey => Server.rootKey;

    public event Action<int>? OnStarGemChanged,
        OnStarSeedChanged,
        OnGrindstoneChanged,
        OnPhantasmStoneChanged;
    public event Action<int>? OnGoldenKeyChanged,
        OnDimensionKeyChanged,
        OnRootKeyChanged,
        OnSatietyChanged;

    /// <summary>Tells everybody how much there is, also after another subject has changed the save.</summary>
    public void RefreshCurrencyUI()
    {
        Tell(OnSatietyChanged, Server.satiety);
        NotifyStarGemChanged();
        Tell(OnGoldenKeyChanged, Server.goldenKey);
        NotifyDimensionKeyChangedFromAuthority();
        Tell(OnRootKeyChanged, Server.rootKey);
        NotifyCrystalStoneChanged();
        NotifyStarSeedChanged();
        NotifyGrindstoneChanged();
        NotifyPhantasmStoneChanged();
    }

    // For those who have changed one of them in the save.

    public void NotifyStarGemChanged() => Tell(OnStarGemChanged, ItemIDType.StarGem, StarGem);

    public void NotifySatietyChanged() => Tell(OnSatietyChanged, Satiety);

    public void NotifyCrystalStoneChanged() => Tell(null, ItemIDType.CrystalStone, Server.crystalStones);

    public void NotifyStarSeedChanged() => Tell(OnStarSeedChanged, ItemIDType.StarSeed, StarSeed);

    public void NotifyGrindstoneChanged() => Tell(OnGrindstoneChanged, ItemIDType.Grindstone, Grindstone);

    public void NotifyPhantasmStoneChanged() => Tell(OnPhantasmStoneChanged, ItemIDType.PhantasmStone, PhantasmStone);

    public void NotifyDimensionKeyChangedFromAuthority() => Tell(OnDimensionKeyChanged, DimensionKey);

    public void NotifyGrindstoneUpdatedFromServerCache() => RefreshCurrencyUI();

    static void Tell(Action<int>? listeners, ItemIDType item, int count)
    {
        Tell(listeners, count);
        ItemManager.Instance.NotifyItemCountChanged(item, count);
    }

    /// <summary>
    /// It is paid by now. Somebody who fails to show it must not make that look undone, or the player pays again.
    /// </summary>
    static void Tell(Action<int>? listeners, int count)
    {
        foreach (Action<int> listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener(count);
            }
            catch (Exception problem)
            {
                Log.Error("[wallet] somebody who shows the purse failed", problem);
            }
    }

    /// <summary>
    /// Once the save is loaded and somebody is signed in: shows what is known, and asks for what the server counts.
    /// </summary>
    public Task InitializeCurrency()
    {
        RefreshCurrencyUI();
        return InitialSyncTask = ReadAll();
    }

    async Task ReadAll()
    {
        await Task.WhenAll(
            Currencies.Read(showLoading: false),
            Stamina.Read(showLoading: false),
            Keys.Read(showLoading: false),
            KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true),
            PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: false),
            KarmaManager.Instance.SyncBlessUnlocksFromServerBestEffortAsync(),
            HeroAnswers.Read(forceRefresh: false)
        );
        RefreshCurrencyUI();
        ItemManager.Instance.NotifyAllPersistentChanged();
    }

    /// <summary>Ends when the server has been asked for everything, or can't be reached.</summary>
    public Task? InitialSyncTask { get; private set; }

    // The five currencies.

    /// <summary>Changes it now; the server learns of it later, also without a line.</summary>
    /// <param name="currency">"StarGem", "CrystalStone", "StarSeed", "Grindstone" or "PhantasmStone".</param>
    /// <param name="idempotencyKey">Names what is earned, if it could be earned twice by mistake.</param>
    public bool TryModifyCurrencyLocalFirst(string currency, int delta, string reason, string? idempotencyKey) =>
        Currencies.TryChangeAtOnce(currency, delta, reason, idempotencyKey);

    public Task<bool> RequestAddStarGemAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) =>
        Currencies.Change("StarGem", amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestAddCrystalStoneAsync(
        int amount,
        string reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("CrystalStone", amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestAddStarSeedAsync(int amount, string reason, bool showLoading, string idempotencyKey) =>
        Currencies.Change("StarSeed", amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestAddGrindstoneAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) =>
        Currencies.Change("Grindstone", amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestAddPhantasmStoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("PhantasmStone", amount, reason, showLoading, idempotencyKey);

    /// <summary>False, and nothing is taken, when there are too few or the server is away.</summary>
    /// <param name="reason">For those who read the books.</param>
    public Task<bool> RequestSpendStarGemAsync(int amount, string reason) =>
        Currencies.Change("StarGem", -amount, reason, showLoading: true, null);

    public Task<bool> RequestSpendCrystalStoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("CrystalStone", -amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestSpendStarSeedAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) =>
        Currencies.Change("StarSeed", -amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestSpendGrindstoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("Grindstone", -amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestSpendPhantasmStoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("PhantasmStone", -amount, reason, showLoading, idempotencyKey);

    public Task<bool> SyncBalancesAsync(bool silent) => Currencies.Read(showLoading: !silent);

    public void ApplyBalancesSnapshotFromServer(Dictionary<string, long> balances) => Currencies.TakeExact(balances);

    /// <param name="asked">When the question was sent, if anybody knows.</param>
    public void ApplyWalletBalancesResponse(
        WalletMutateCurrencyResponse response,
        RewardSettlement.ReadTicket? asked = null
    ) => Currencies.Take(response, asked ?? RewardSettlement.CaptureReadTicket()).Watch("reading the purse");

    /// <summary>True when it was bought, whatever becomes of the answer.</summary>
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

    // What it takes to begin a run.

    public int Satiety => Server.satiety;
    public int MaxSatiety => Stamina.Most;
    public float SatietyRegenSeconds => satietyRegenMinutes * 60;

    /// <summary>Until the next point; 0 while none grows.</summary>
    public float RemainingRegenTime => Stamina.Countdown.SecondsLeft;
    public string? LastSpendSatietyError => Stamina.LastError;

    public bool IsKnownSatietyShortage(int cost) => Stamina.IsKnownShortage(cost);

    public bool SuppressRunIdAssignmentForNextSatietySpend
    {
        get => Stamina.IsNextForSpecialMode;
        set => Stamina.IsNextForSpecialMode = value;
    }

    /// <summary>
    /// The run may begin at once when it was paid; otherwise <see cref="LastSpendSatietyError"/> says why.
    /// </summary>
    /// <param name="suppressRunIdAssignment">It pays for a special mode.</param>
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

    public Task<bool> TrySpendSatietyWithServerAsync(int amount, int selectedCharacterType, bool showLoading) =>
        Stamina.Spend(amount, selectedCharacterType, showLoading);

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

    public int DailyAdChargeCount => Server.dailyAdChargeCount;
    public int DailyGemChargeCount => Server.dailyGemChargeCount;

    public bool CanAdCharge() => Refills.AdsLeft > 0;

    public bool CanGemCharge() => Refills.GemsLeft > 0;

    /// <summary>After the advertisement.</summary>
    public Task<bool> TryAdChargeSatietyWithServerAsync(int amount, bool showLoading) =>
        Task.FromResult(Refills.TryFillForAd(amount));

    public Task<bool> TryGemChargeSatietyWithServerAsync(int gemCost, int satietyAmount, bool showLoading) =>
        Refills.Buy(gemCost, satietyAmount, showLoading);

    // Getting up again.

    public int DailyReviveAdCount => Server.dailyReviveAdCount;

    public bool CanReviveAd() => Revives.IsLeft;

    public void MarkReviveAdUsed() => Revives.MarkUsed();

    static ReviveAds Revives => new(SaveLoadDataManager.Instance);

    /// <summary>For the run and for the day. The revive stands, whatever comes of it.</summary>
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

    public bool CanUseEventModeAdEntryForKeyType(string? keyType) => AdEntries.IsLeft(keyType);

    public bool CanUseEventModeAdEntryForMode(GameModeType mode) =>
        EventModeData.GetFirebaseKeyTypeForMode(mode) is { Length: > 0 } keyType && AdEntries.IsLeft(keyType);

    public Task<bool> TryConsumeEventModeAdEntryWithServerAsync(string keyType, bool showLoading) =>
        AdEntries.Use(keyType, showLoading);

    public bool ApplyAuthoritativeEventModeAdEntryCount(string mode, int countAfter) =>
        AdEntries.TakeExact(mode, countAfter);

    public string BuildEventModeAdEntryDebugSummary() => AdEntries.Describe();

    /// <summary>When the account was last changed here, as the server's clock says.</summary>
    public void UpdateLastSaveTime()
    {
        Server.lastSaveTimeTicks = DateTimeOffset.FromUnixTimeMilliseconds(DailyResetPolicy.NowUtcMs).UtcTicks;
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        StaminaRules rules = Rules.stamina;
        (baseSatiety, fullnessBonusSatiety, satietyRegenMinutes) = (
            rules.most,
            rules.mostWithFullness,
            rules.secondsForOne / 60f
        );
        Game.Application.Paused += Keep;
        Game.Application.Quitting += KeepAll;
    }

    protected override void Update()
    {
        Stamina.Countdown.Look();
        Keys.Look();
    }

    protected override void Destroyed()
    {
        Game.Application.Paused -= Keep;
        Game.Application.Quitting -= KeepAll;
        base.Destroyed();
    }

    void Keep()
    {
        UpdateLastSaveTime();
        SaveLoadDataManager.Instance.SaveAccountSoon();
    }

    Task KeepAll()
    {
        Keep();
        return SaveLoadDataManager.Instance.SaveToDisk();
    }
}
