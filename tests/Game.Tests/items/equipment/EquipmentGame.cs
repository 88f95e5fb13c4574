using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>A signed-in player on the real server, who gets what he asks for.</summary>
sealed class EquipmentGame : IDisposable
{
    // The first piece of each slot, and how a ring goes on. EquipmentKind knows what else such a number says.
    public const int Pearl = 10001,
        Drop = 10101,
        Ruby = 10201,
        Gem = 10301,
        UncommonRuby = Ruby + 1000,
        RareRuby = Ruby + 2000,
        EpicRuby = Ruby + 3000,
        LegendRuby = Ruby + 4000;

    readonly OwnServer _server = new();

    public EquipmentGame(IFiles? files = null, string scene = "dim", string language = "en")
    {
        Driver = GameDriver.Start(scene, files: files, server: _server, language: language);
        SaveLoadDataManager save = Driver.Find<SaveLoadDataManager>();
        if (!save.IsInitialized)
            save.InitializeFromLocal();
        Driver.SignIn();
        Equipment.Initialize();
        Driver.StepUntil(() => Equipment.InitialEquipmentSyncTask.IsCompleted, maxSeconds: 5);
        Driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
    }

    public GameDriver Driver { get; }
    public EquipmentManager Equipment => Driver.Find<EquipmentManager>();
    public EquipmentMergeManager Merges => Driver.Find<EquipmentMergeManager>();

    /// <summary>The pieces in the bag, then the pieces that are worn.</summary>
    public string Pieces =>
        $"{string.Join(' ', Equipment.Inventory.Select(static piece => piece.Data.Name))} | "
        + $"{string.Join(' ', Equipment.EquippedItems.Values.Select(static piece => piece.Data.Name))}";

    public EquipmentItem Item(int id) => (EquipmentItem)Driver.Find<DataManager>().ItemDB.GetItemByID(id);

    public EquipmentGame Give(params int[] pieces)
    {
        int before = Equipment.Inventory.Count;
        Driver.Ask(_ => Equipment.AddEquipmentBatchAsync(pieces.Select(Item)));
        Assert.Equal(before + pieces.Length, Equipment.Inventory.Count);
        return this;
    }

    public void GiveGrindstones(int count)
    {
        Assert.True(Driver.Ask(_ => ItemManager.GrantRewardAsync(ItemIDType.Grindstone, count, "tryout", null)));
        Driver.Ask(_ => DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid));
    }

    public void Wear(params int[] pieces)
    {
        foreach (int piece in pieces)
            Equipment.Equip(Equipment.Inventory.First(own => own.Data.itemID == piece));
    }

    /// <summary>How many changes of the equipment the server has not answered yet.</summary>
    public static int Untold =>
        EquipmentMutationRecovery.GetPendingEquipmentOperations(ItemMutationJournal.Capture()).Count;

    /// <summary>What the server has, with its slots.</summary>
    public string Told() =>
        string.Join(
            ' ',
            Driver
                .Ask(ct => BackendClients.Equipment.GetStateAsync(ct))
                .items.Select(piece => Item(piece.itemId).Name + (piece.equippedSlot.Length > 0 ? "!" : ""))
        );

    public void Settle()
    {
        Driver.Ask(_ => EquipmentMutationRecovery.RecoverAsync(ItemMutationJournal.Capture()));
        Assert.Equal(0, Untold);
    }

    public void Dispose() => Driver.Dispose();
}
