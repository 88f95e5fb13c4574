/*
 * Writes a page of developer buttons: each call to the panel draws a control and also tells
 * whether it was used, so Write acts on a choice in the same pass. Gifts go through
 * CheatGifts.Give, which takes a name, an amount and a function that yields the outcome. The
 * server sync runs beside the drawing and reaches it only through _isSyncing and _syncNote, which
 * WriteSync reads on each pass.
 */
using Engine;
using OutGame.Backend;

/// <summary>Gives stones and their shards, and pickaxes and floors of the hidden mine.</summary>
public sealed class StoneMinePage : CheatPage
{
    const string FillReason = "cheat_meta_fill",
        ShardReason = "Cheat_HiddenMine";
    const int Pickaxes = 10;

    static readonly IReadOnlyList<int> _floors = [1, 10, 100],
        _shards = [10, 100, 1000];

    /// <summary>What came of the last sync, as the key of a text.</summary>
    string? _syncNote;
    /// <summary>
    /// True from the start of a sync until its finally block; it locks the button, so a second sync
    /// cannot be started from here meanwhile.
    /// </summary>
    bool _isSyncing;

    public override CheatCategory Category => CheatCategory.StoneMine;

    public override void Write(CheatPanel panel)
    {
        if (panel.Button("cheat.stones.open"))
        {
            panel.Close();
            PopupCanvasManager.Instance.OpenStoneUI();
        }
        panel.Title("cheat.mine");
        panel.Line(
            "cheat.mine.now",
            HiddenMineLocalState.GoldenPickaxe,
            HiddenMineLocalState.MaxGoldenPickaxe,
            HiddenMineLocalState.FloorProgress
        );
        panel.Across(2);
        if (panel.Button("cheat.mine.more_pickaxes", Pickaxes))
            GivePickaxes(Pickaxes, CheatGifts.Reason);
        if (panel.Button("cheat.mine.fill"))
            GivePickaxes(HiddenMineLocalState.MaxGoldenPickaxe, FillReason);
        // Only a result above zero counts as a choice, so picking 10 advances ten floors and a
        // pass without a pick does nothing.
        if (panel.Grants("cheat.mine.floors", _floors) is > 0 and var floors)
            CheatAddHiddenMineFloor(floors);
        WriteSync(panel);
        panel.Title("cheat.stones");
        panel.Across(2);
        foreach (ItemRarity rarity in Enum.GetValues<ItemRarity>())
            if (panel.Button("cheat.stone", EquipmentNames.OfRarity(rarity)))
                CheatGrantStoneByRarity(rarity);
        // The result is handed on unchecked, because CheatGrantStoneShard itself drops amounts
        // below 1.
        CheatGrantStoneShard(panel.Grants("cheat.name", _shards, ExchangeGoods.NameOf(ItemIDType.StoneShard)));
    }

    void WriteSync(CheatPanel panel)
    {
        panel.Across(1);
        panel.IsLocked = _isSyncing;
        if (panel.Button(_isSyncing ? "cheat.mine.syncing" : "cheat.mine.sync"))
            ForceHiddenMineServerProgressSyncCheatAsync().Watch("reading the hidden mine");
        // The lock belongs to the panel, so it has to be lifted here or the controls written next
        // would be locked too.
        panel.IsLocked = false;
        if (_syncNote is { } note)
            panel.Note(note);
    }

    static void GivePickaxes(int amount, string reason) =>
        CheatGifts.Give(Game.Of<Texts>().Get("cheat.mine.pickaxes"), amount, async () =>
            CheatGifts.Of(await HiddenMineLocalState.TryAddGoldenPickaxeAsync(amount, reason))
        );

    static void CheatAddHiddenMineFloor(int amount) =>
        CheatGifts.Give(Game.Of<Texts>().Get("cheat.mine.floors"), amount, async () =>
            CheatGifts.Of(await HiddenMineLocalState.TryAdvanceFloorAsync(amount, CheatGifts.Reason))
        );

    static void CheatGrantStoneByRarity(ItemRarity rarity)
    {
        // A null from GrantByItemId means a refusal. Otherwise the outcome is followed by message
        // type alone, while shards are matched by their own key.
        CheatGifts.Give(Game.Of<Texts>().Format("cheat.stone", EquipmentNames.OfRarity(rarity)), 1, () =>
            StoneManager.Instance.GrantByItemId(StonePromotion.ItemIdOf(rarity), rollSubOptions: true) is null
                ? Task.FromResult(GiftOutcome.Refused)
                : CheatGifts.Follow(static told => told.type == QueueItemType.StoneAdd)
        );
    }

    static void CheatGrantStoneShard(int amount)
    {
        if (amount < 1)
            return;
        // Made once, outside the function, so that the gift and the search for its answer use the
        // same key.
        string key = CheatGifts.GenerateCheatIdempotencyKey($"{ItemIDType.StoneShard}");
        CheatGifts.Give(ExchangeGoods.NameOf(ItemIDType.StoneShard), amount, () =>
            Game.Own<FoundThings>().Give(ItemIDType.StoneShard, amount, ShardReason, key)
                ? CheatGifts.Follow(told => told.idempotencyKey == key)
                : Task.FromResult(GiftOutcome.Refused)
        );
    }

    /// <summary>Replaces what this device knows of the mine with what the server says.</summary>
    async Task ForceHiddenMineServerProgressSyncCheatAsync()
    {
        (_isSyncing, _syncNote) = (true, null);
        try
        {
            ServerAnswer<HiddenMineStateResponse> answer = await BackendClient.Ask(
                BackendClients.Stone.HiddenMineGetStateAsync(CancellationToken.None)
            );
            // Only a seeded state may replace the local one. Otherwise the note tells an absent
            // answer (Said is null) from an answer without such a state.
            if (answer.Granted is { seeded: true } told)
            {
                // The new state goes in before the pass caches are dropped, so a cache refilled
                // afterwards can start from the new progress.
                HiddenMineLocalState.ApplyServerState(told, forcePickaxeMirror: true);
                PassService.InvalidateCachesForHiddenMineProgress();
                _syncNote = "cheat.mine.sync.done";
            }
            else
                _syncNote = answer.Said is null ? "cheat.mine.sync.unanswered" : "cheat.mine.sync.none";
        }
        finally
        {
            // Reset even when the request throws, or the button would stay locked.
            _isSyncing = false;
        }
    }
}
