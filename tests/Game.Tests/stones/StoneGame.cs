using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>A signed-in player on the real server, who finds what he asks for.</summary>
sealed class StoneGame : IDisposable
{
    readonly OwnServer _server = new();

    public StoneGame(IFiles? files = null, string scene = "dim")
    {
        Driver = GameDriver.Start(scene, files: files, language: "en", server: _server);
        SaveLoadDataManager save = Driver.Find<SaveLoadDataManager>();
        if (!save.IsInitialized)
            save.InitializeFromLocal();
        Driver.SignIn();
        Stones.Initialize();
        // The first answer takes the place of all stones, also of those that a test has laid by then.
        Driver.Ask(_ => Stones.InTurn(static () => Task.FromResult(true)));
        Driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
    }

    public GameDriver Driver { get; }
    public StoneManager Stones => Driver.Find<StoneManager>();
    public int Shards => Driver.Find<SaveLoadDataManager>().Server.stoneShard;

    /// <summary>
    /// The stones in the bag, then the slots. Rarities are numbers, with a star for a protected stone.
    /// </summary>
    public string Text =>
        $"{string.Join(' ', Stones.Inventory.Select(Name))} | {string.Join(' ', Stones.EquippedSlots.Select(Name))}";

    public StoneGame Find(params ItemRarity[] rarities)
    {
        foreach (ItemRarity rarity in rarities)
        {
            int before = Stones.Inventory.Count;
            Assert.NotNull(Stones.GrantByItemId(StonePromoteProgress.GetItemIdForRarity(rarity), rollSubOptions: true));
            Driver.StepUntil(() => Stones.Inventory.Count > before, maxSeconds: 10);
        }
        return this;
    }

    /// <summary>Finds enough shards for many rolls.</summary>
    public StoneGame FindShards()
    {
        ItemRarity[] broken = [ItemRarity.Mythic, ItemRarity.Mythic, ItemRarity.Mythic, ItemRarity.Mythic];
        Find(broken);
        Assert.Equal(WorthOf(broken), Driver.Ask(_ => Stones.DisassembleBatchAsync([(int)ItemRarity.Mythic])));
        return this;
    }

    /// <summary>How many shards these stones become.</summary>
    public int WorthOf(params ItemRarity[] stones) =>
        stones.Sum(Driver.Content.Get<StoneBag>(StoneBag.ResourceName).ShardsOf);

    public List<StoneEntryFb> Told() => Driver.Ask(static ct => BackendClients.Stone.GetStateAsync(ct)).items;

    public void Settle() => Assert.True(Driver.Ask(_ => Stones.FlushPendingMutationsAsync(StoneLine.PatienceMs)));

    public void Dispose() => Driver.Dispose();

    static string Name(StoneInstance? stone) =>
        stone is null ? "-" : $"{(int)stone.CurrentRarity}{(stone.IsProtected ? "*" : "")}";
}
