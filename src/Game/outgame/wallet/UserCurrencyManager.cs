using Engine;
using OutGame.Backend;

/// <summary>
/// The purse of the account: what the server last confirmed, with what this device has changed since then. How each
/// part of it is changed stands in <see cref="CurrencyPurse"/>, <see cref="KeyPurse"/> and <see cref="SatietyPurse"/>.
/// </summary>
public partial class UserCurrencyManager : Singleton<UserCurrencyManager>
{
    // The rules in economy.json set these.

    /// <summary>The most satiety that grows by itself, until the server tells another number.</summary>
    public int baseSatiety;

    /// <summary>The most satiety that grows by itself with the membership of fullness.</summary>
    public int fullnessBonusSatiety;
    public float satietyRegenMinutes;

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

    /// <summary>
    /// The first reading of the purse. It ends when the server has been asked for everything, or can't be reached.
    /// </summary>
    public Task? InitialSyncTask { get; private set; }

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
        NotifySatietyChanged();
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

    static void Tell(Action<int>? listeners, ItemIDType item, int count)
    {
        Tell(listeners, count);
        ItemManager.Instance.NotifyItemCountChanged(item, count);
    }

    /// <summary>
    /// All is paid by now. A listener that fails must not make that look undone, or the player pays again.
    /// </summary>
    static void Tell(Action<int>? listeners, int count) => listeners.Tell(count, "wallet");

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

    /// <summary>When the account was last changed here, as the server's clock says.</summary>
    public void UpdateLastSaveTime() =>
        Server.lastSaveTimeTicks = DateTimeOffset.FromUnixTimeMilliseconds(DailyResetPolicy.NowUtcMs).UtcTicks;

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        StaminaRules rules = Rules.stamina;
        baseSatiety = rules.most;
        fullnessBonusSatiety = rules.mostWithFullness;
        satietyRegenMinutes = rules.secondsForOne / 60f;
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
