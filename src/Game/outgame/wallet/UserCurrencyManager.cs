using Engine;
using OutGame.Backend;

/// <summary>
/// The purse of the account: what the server last confirmed, with what this device has changed since then. How each part of it
/// is changed stands in <see cref="CurrencyPurse"/>, <see cref="KeyPurse"/> and <see cref="SatietyPurse"/>.
/// </summary>
public partial class UserCurrencyManager : Singleton<UserCurrencyManager>
{
    /// <summary>The most satiety that grows by itself, until the server tells another number.</summary>
    public int baseSatiety = 50;
    public float satietyRegenMinutes = 5;

    public UserCurrencyManager() => (Currencies, Keys, Stamina) = (new(this), new(this), new(this));

    public CurrencyPurse Currencies { get; }
    public KeyPurse Keys { get; }
    public SatietyPurse Stamina { get; }

    internal static Economy Rules => Game.Of<Content>().Get<Economy>(Economy.ResourceName);
    static ServerAuthorityData? Server => SaveLoadDataManager.Instance?.Server;

    public int StarGem => Server?.starGem ?? 0;
    public int StarSeed => Server?.starSeed ?? 0;
    public int Grindstone => Server?.grindstone ?? 0;
    public int PhantasmStone => Server?.phantasmStone ?? 0;
    public int GoldenKey => Server?.goldenKey ?? 0;
    public int DimensionKey => Server?.dimensionKey ?? 0;
    public int RootKey => Server?.rootKey ?? 0;

    public event Action<int>? OnStarGemChanged, OnStarSeedChanged, OnGrindstoneChanged, OnPhantasmStoneChanged;
    public event Action<int>? OnGoldenKeyChanged, OnDimensionKeyChanged, OnRootKeyChanged, OnSatietyChanged;

    protected override void Created()
    {
        base.Created();
        if (IsAlive) (baseSatiety, satietyRegenMinutes) = (Rules.stamina.most, Rules.stamina.secondsForOne / 60f);
    }

    /// <summary>Tells everybody how much there is, also after another subject has changed the save.</summary>
    public void RefreshCurrencyUI()
    {
        if (Server is not { } server) return;
        OnSatietyChanged?.Invoke(server.satiety);
        OnStarGemChanged?.Invoke(server.starGem);
        OnGoldenKeyChanged?.Invoke(server.goldenKey);
        OnDimensionKeyChanged?.Invoke(server.dimensionKey);
        OnRootKeyChanged?.Invoke(server.rootKey);
        OnStarSeedChanged?.Invoke(server.starSeed);
        OnGrindstoneChanged?.Invoke(server.grindstone);
        OnPhantasmStoneChanged?.Invoke(server.phantasmStone);
        if (ItemManager.InstanceOrNone is not { } items) return;
        items.NotifyItemCountChanged(ItemIDType.StarGem, server.starGem);
        items.NotifyItemCountChanged(ItemIDType.CrystalStone, server.crystalStones);
        items.NotifyItemCountChanged(ItemIDType.StarSeed, server.starSeed);
        items.NotifyItemCountChanged(ItemIDType.Grindstone, server.grindstone);
        items.NotifyItemCountChanged(ItemIDType.PhantasmStone, server.phantasmStone);
    }

    /// <summary>Once the save is loaded and somebody is signed in: shows what is known, and asks for what the server counts.</summary>
    public Task InitializeCurrency()
    {
        RefreshCurrencyUI();
        return InitialSyncTask = Task.WhenAll(Currencies.Read(showLoading: false), Stamina.Read(showLoading: false), Keys.Read(showLoading: false), KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true),
            PersistentItemManager.InstanceOrNone?.SyncInventoryAsync(forceRefresh: false) ?? Task.CompletedTask, KarmaManager.InstanceOrNone?.SyncBlessUnlocksFromServerBestEffortAsync() ?? Task.CompletedTask);
    }

    /// <summary>Ends when the server has been asked for everything, or can't be reached.</summary>
    public Task? InitialSyncTask { get; private set; }

    // The five currencies.

    /// <summary>Changes it now; the server learns of it later, also without a line.</summary>
    /// <param name="currency">"StarGem", "CrystalStone", "StarSeed", "Grindstone" or "PhantasmStone".</param>
    /// <param name="idempotencyKey">Names what is earned, if it could be earned twice by mistake.</param>
    public bool TryModifyCurrencyLocalFirst(string? currency, int delta, string? reason, string? idempotencyKey) => Currencies.TryChangeAtOnce(currency, delta, reason, idempotencyKey);

    public Task<bool> RequestAddStarGemAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) => Currencies.Change("StarGem", amount, reason, showLoading, idempotencyKey);
    public Task<bool> RequestAddCrystalStoneAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) => Currencies.Change("CrystalStone", amount, reason, showLoading, idempotencyKey);
    public Task<bool> RequestAddStarSeedAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) => Currencies.Change("StarSeed", amount, reason, showLoading, idempotencyKey);
    public Task<bool> RequestAddGrindstoneAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) => Currencies.Change("Grindstone", amount, reason, showLoading, idempotencyKey);
    public Task<bool> RequestAddPhantasmStoneAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) => Currencies.Change("PhantasmStone", amount, reason, showLoading, idempotencyKey);

    /// <summary>False, and nothing is taken, when there are too few or the server is away.</summary>
    /// <param name="reason">For those who read the books.</param>
    public Task<bool> RequestSpendStarGemAsync(int amount, string? reason) => Currencies.Change("StarGem", -amount, reason, showLoading: true, null);

    public Task<bool> RequestSpendCrystalStoneAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) => Currencies.Change("CrystalStone", -amount, reason, showLoading, idempotencyKey);
    public Task<bool> RequestSpendStarSeedAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) => Currencies.Change("StarSeed", -amount, reason, showLoading, idempotencyKey);
    public Task<bool> RequestSpendGrindstoneAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) => Currencies.Change("Grindstone", -amount, reason, showLoading, idempotencyKey);
    public Task<bool> RequestSpendPhantasmStoneAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) => Currencies.Change("PhantasmStone", -amount, reason, showLoading, idempotencyKey);

    public Task<bool> SyncBalancesAsync(bool silent) => Currencies.Read(showLoading: !silent);

    public void ApplyBalancesSnapshotFromServer(Dictionary<string, long>? balances)
    {
        if (balances is not null) Currencies.TakeExact(balances);
    }

    /// <param name="asked">When the question was sent, if anybody knows.</param>
    public void ApplyWalletBalancesResponse(WalletMutateCurrencyResponse? response, RewardSettlement.ReadTicket? asked = null)
    {
        if (response is not null) Currencies.Take(response, asked ?? RewardSettlement.CaptureReadTicket()).Watch("reading the purse");
    }

    // Keys.

    /// <param name="keyType">"golden_key", "dimension_key" or "root_key".</param>
    public bool TrySpendKeyLocalFirst(string? keyType, int amount, string? source) => Keys.TrySpendAtOnce(keyType, amount, source);

    public Task<bool> TrySpendKeyWithServerAsync(string? keyType, int amount, bool showLoading) => Keys.Spend(keyType, amount, showLoading);
    public Task<bool> AddKeyWithServerAsync(string? keyType, int amount, string? source, bool showLoading) => Keys.Add(keyType, amount, source, showLoading);
    public Task<bool> RefreshKeysFromCloudAsync(bool showLoading) => Keys.Read(showLoading);
    /// <inheritdoc cref="ApplyWalletBalancesResponse"/>
    public void ApplyWalletKeyResponse(WalletKeyResponse? response, RewardSettlement.ReadTicket? asked = null) => Keys.Take(response, asked ?? RewardSettlement.CaptureReadTicket());
    public void ApplyAuthoritativeEventEntryKeyBalances(int goldenKey, int dimensionKey, int rootKey) => Keys.TakeExact(goldenKey, dimensionKey, rootKey);

    // What it takes to begin a run.

    public int Satiety => Server?.satiety ?? 0;
    public int MaxSatiety => Stamina.Most;
    public float SatietyRegenSeconds => satietyRegenMinutes * 60;
    public string? LastSpendSatietyError => Stamina.LastError;

    public bool SuppressRunIdAssignmentForNextSatietySpend
    {
        get => Stamina.IsNextForSpecialMode;
        set => Stamina.IsNextForSpecialMode = value;
    }

    /// <summary>The run may begin at once when it was paid; otherwise <see cref="LastSpendSatietyError"/> says why.</summary>
    /// <param name="suppressRunIdAssignment">It pays for a special mode.</param>
    public bool TrySpendSatietyLocalFirstForRun(int amount, int selectedCharacterType, string? reason, bool suppressRunIdAssignment, int rewardMultiplier, float rewardScale) =>
        Stamina.TrySpendAtOnce(amount, selectedCharacterType, reason, suppressRunIdAssignment, rewardMultiplier, rewardScale);

    public Task<bool> TrySpendSatietyWithServerAsync(int amount, int selectedCharacterType, bool showLoading) => Stamina.Spend(amount, selectedCharacterType, showLoading);
    public bool TryAddSatietyLocalFirst(int amount, string? source) => Stamina.TryAddAtOnce(amount, source);
    public Task<bool> AddSatietyWithServerAsync(int amount, string? source, bool showLoading) => Stamina.Add(amount, source, showLoading);
    public Task<bool> RefreshSatietyFromCloudAsync(bool showLoading) => Stamina.Read(showLoading);

    /// <inheritdoc cref="ApplyWalletBalancesResponse"/>
    public void ApplyWalletSatietyResponse(WalletSatietyResponse? response, bool acceptRunId, bool suppressRunIdAssignment, bool acceptLegacyServerIssuedSession, RewardSettlement.ReadTicket? asked = null) =>
        Stamina.Take(response, asked ?? RewardSettlement.CaptureReadTicket(), acceptRunId && !suppressRunIdAssignment, acceptLegacyServerIssuedSession);

    // Getting up again.

    public bool CanReviveAd() => Revives is not { IsLeft: false };
    public void MarkReviveAdUsed() => Revives?.MarkUsed();

    static ReviveAds? Revives => SaveLoadDataManager.Instance is { } save ? new(save) : null;

    /// <summary>For the run and for the day. The revive stands, whatever comes of it.</summary>
    public Task<bool> TryUseReviveAdWithServerAsync(bool showLoading)
    {
        MarkReviveAdUsed();
        Revives?.Count();
        return Task.FromResult(Revives is not null);
    }

    public void ApplyWalletReviveAdResponse(WalletReviveAdResponse? response) => Revives?.Take(response);

    // Special modes that were entered for an advertisement.

    /// <summary>How often a mode of those keys was entered for an advertisement today.</summary>
    public int GetEventModeAdEntryCountForKeyType(string keyType) => Server is not { } server || server.lastEventModeAdEntryDate != DailyResetPolicy.DayKey() ? 0 : keyType switch
    {
        "goldenKey" => server.dailyEventModeAdGoldenKeyCount,
        "dimensionKey" => server.dailyEventModeAdDimensionKeyCount,
        "rootKey" => server.dailyEventModeAdRootKeyCount,
        _ => 0,
    };

    /// <summary>As another call has told it. False when it tells nothing.</summary>
    /// <param name="mode">The name of a <see cref="GameModeType"/>.</param>
    public bool ApplyAuthoritativeEventModeAdEntryCount(string? mode, int countAfter) => Keys.TakeAdvertisementEntries(mode, countAfter);

    public bool CanUseEventModeAdEntryForMode(GameModeType mode) =>
        EventModeData.GetFirebaseKeyTypeForMode(mode) is { Length: > 0 } keyType && GetEventModeAdEntryCountForKeyType(keyType) < Rules.eventAdEntriesADay;
}
