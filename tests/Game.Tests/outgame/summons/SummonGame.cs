using Engine;

/// <summary>A signed-in player with crystal stones, on the real server.</summary>
sealed class SummonGame : IDisposable
{
    /// <summary>How many crystal stones the player has at first. A draw costs one.</summary>
    public const int FirstStones = 100;

    static readonly Lazy<Content> _rich = new(Rich);

    /// <param name="content">What the server goes by. Without it, a newcomer has many crystal stones.</param>
    /// <param name="server">A server that outlives this game. Its clock has to outlive it too.</param>
    public SummonGame(
        string scene = "dim",
        IFiles? files = null,
        string language = "en",
        Content? content = null,
        OwnServer? server = null,
        WallClock? clock = null
    )
    {
        Driver = GameDriver.Start(
            scene,
            files: files,
            language: language,
            server: server is null ? new OwnServer(content: content ?? _rich.Value) : new LastingServer(server),
            wallClock: clock
        );
        clock?.Game = Driver.Game;
        SaveLoadDataManager save = Driver.Find<SaveLoadDataManager>();
        if (!save.IsInitialized)
            save.InitializeFromLocal();
        Driver.SignIn();
        Driver.Ask(_ => Purse.SyncBalancesAsync(silent: true));
        Driver.Ask(_ => Driver.Find<DailyQuestManager>().SyncAsync());
    }

    public static Content Rich()
    {
        Content content = SteadyContent.Read();
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        economy.newAccount["CrystalStone"] = FirstStones;
        // Only the server gives boxes, but here a device may say that it has found some.
        foreach (
            GainRule rule in economy.gains.Where(static rule =>
                rule.what.StartsWith("unknown_equipment", StringComparison.Ordinal)
                || rule.what.StartsWith("equipment_ticket", StringComparison.Ordinal)
            )
        )
        {
            rule.ever = 100;
            rule.aDay = 0;
            rule.aFloor = 0;
        }
        return content;
    }

    public GameDriver Driver { get; }
    public GachaManager Summons => Driver.Find<GachaManager>();
    public UserCurrencyManager Purse => Driver.Find<UserCurrencyManager>();
    public SaveLoadDataManager Save => Driver.Find<SaveLoadDataManager>();
    public int Stones => Save.Server.crystalStones;
    public int Pieces => Driver.Find<EquipmentManager>().Inventory.Count;

    /// <summary>The items that came, or "nothing".</summary>
    public string Draw(int count) => Text(Driver.Ask(_ => Summons.RequestAllGacha(count)));

    public static string Text(List<EquipmentItem>? pieces) =>
        pieces is null ? "nothing" : string.Join(' ', pieces.Select(static piece => piece.itemID));

    public int Have(ItemIDType item) => Driver.Find<ItemManager>().GetItemCount(item);

    public void Find(ItemIDType item, int count)
    {
        Driver.Find<PersistentItemManager>().GrantItemLocalFirst($"{item}", count, "found", null);
        Driver.StepUntil(() => UntoldChanges.AddTo(0, $"{item}") == 0, maxSeconds: 10);
    }

    public void Dispose() => Driver.Dispose();
}
