using Engine;
using OutGame.Backend;

/// <summary>
/// The account's purse. Its balances are what the server last told, with the changes that this device has made since
/// then. The rules are in <see cref="CurrencyPurse"/>, <see cref="KeyPurse"/> and <see cref="SatietyPurse"/>.
/// </summary>
public partial class UserCurrencyManager : Singleton<UserCurrencyManager>
{
    // These are set from economy.json.

    /// <summary>Up to this value, satiety grows back by itself. The server may tell another one.</summary>
    public int baseSatiety;

    /// <summary>The same for players with the satiety membership.</summary>
    public int fullnessBonusSatiety;
    public float satietyRegenMinutes;

    public UserCurrencyManager()
    {
        Currencies = new(this);
        Keys = new(this);
        AdEntries = new(this);
        Stamina = new(this);
        Runs = new(Stamina);
        Refills = new(this);
    }

    public CurrencyPurse Currencies { get; }
    public KeyPurse Keys { get; }
    public AdEntries AdEntries { get; }

    /// <summary>The satiety, which content and server call stamina. <see cref="Satiety"/> is only its points.</summary>
    public SatietyPurse Stamina { get; }
    public RunPayments Runs { get; }
    public SatietyRefills Refills { get; }

    /// <summary>Prices and limits. The server uses the same ones.</summary>
    public static Economy Rules => Game.Of<Content>().Get<Economy>(Economy.ResourceName);
    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;

    /// <summary>
    /// The first reading of the purse, which ends even if the server doesn't answer. Null until the save is loaded and
    /// the player is signed in.
    /// </summary>
    public Task? InitialSyncTask { get; private set; }

    public float SatietyRegenSeconds => satietyRegenMinutes * 60;

    public int Satiety => Server.satiety;
    public int StarGem => Server.starGem;
    public int StarSeed => Server.starSeed;
    public int Grindstone => Server.grindstone;
    public int PhantasmStone => Server.phantasmStone;
    public int GoldenKey => Server.goldenKey;
    public int DimensionKey => Server.dimensionKey;
    public int RootKey => Server.rootKey;

    /// <summary>
    /// Each tells the new balance of one thing. <see cref="ItemManager.OnItemCountChanged"/> tells of all things, so
    /// another currency needs no event of its own.
    /// </summary>
    public event Action<int>? OnStarGemChanged,
        OnStarSeedChanged,
        OnGrindstoneChanged,
        OnPhantasmStoneChanged,
        OnGoldenKeyChanged,
        OnDimensionKeyChanged,
        OnRootKeyChanged,
        OnSatietyChanged;

    /// <summary>Tells all listeners the present balances. Must be called after the save was changed.</summary>
    public void RefreshCurrencyUI()
    {
        NotifySatietyChanged();
        foreach (AccountItem known in AccountItems.In(ItemPlace.Wallet, ItemPlace.Keys))
            Tell(known.Item);
    }

    public void NotifySatietyChanged() => OnSatietyChanged.Tell(Satiety, "wallet");

    /// <summary>To be called after a single balance was changed in the save.</summary>
    public void Tell(ItemIDType thing)
    {
        int count = ItemManager.Instance.GetItemCount(thing);
        Action<int>? listeners = thing switch
        {
            ItemIDType.StarGem => OnStarGemChanged,
            ItemIDType.StarSeed => OnStarSeedChanged,
            ItemIDType.Grindstone => OnGrindstoneChanged,
            ItemIDType.PhantasmStone => OnPhantasmStoneChanged,
            ItemIDType.GoldenKey => OnGoldenKeyChanged,
            ItemIDType.DimensionKey => OnDimensionKeyChanged,
            ItemIDType.RootKey => OnRootKeyChanged,
            _ => null,
        };
        listeners += now => ItemManager.Instance.NotifyItemCountChanged(thing, now);
        // A payment is done by now. If a listener's failure reached whoever has paid, it would look as if nothing was
        // paid, and the player would pay again.
        listeners.Tell(count, "wallet");
    }

    /// <summary>
    /// Called once the save is loaded and the player is signed in. Shows the known balances, and reads them from the
    /// server.
    /// </summary>
    public Task InitializeCurrency()
    {
        RefreshCurrencyUI();
        return InitialSyncTask = ReadAll();
    }

    async Task ReadAll()
    {
        await Task.WhenAll(
            Currencies.Read(),
            Stamina.Read(),
            Keys.Read(),
            KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true),
            PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: false),
            KarmaManager.Instance.SyncBlessUnlocksFromServerBestEffortAsync(),
            HeroAnswers.Read(forceRefresh: false)
        );
        RefreshCurrencyUI();
        ItemManager.Instance.NotifyAllPersistentChanged();
    }

    /// <summary>Notes in the save that the account was changed just now, by the server's time.</summary>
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
