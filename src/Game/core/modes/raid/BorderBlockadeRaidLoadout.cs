using Engine;

/// <summary>
/// What every hero of a raid brings along: the board that the player has laid for it, without curses, and the cards of
/// its season.
/// </summary>
public static class BorderBlockadeRaidLoadout
{
    public const int RaidBoardSize = 3,
        RaidSlotCount = RaidBoardSize * RaidBoardSize,
        PoolSlotCount = 16;

    /// <summary>Makes the blessing with exactly that tag, if it can have it.</summary>
    public static BlessInstance? CreateTaggedInstance(Bless? bless, BlessTag tag)
    {
        if (bless is null)
            return null;
        var instance = new BlessInstance(bless, 0);
        instance.ForceSetTag(tag);
        return instance;
    }

    public static BlessInstance? CreateTaggedInstance(BorderBlockadeBlessEntry? entry) =>
        CreateTaggedInstance(entry?.bless, entry?.fixedTag ?? BlessTag.Power);

    /// <summary>
    /// Replaces all that lay on the hero's board. Without placements nothing changes, and the answer is false.
    /// </summary>
    public static bool TryApplyPendingRaidBoard(
        Player? player,
        IReadOnlyList<BorderBlockadeRaidBlessPlacement>? placements
    )
    {
        if (placements is not { Count: > 0 } || player?.currentPlayerBlesses is not { } own)
            return false;
        own.ClearAllArtifacts(clearDictionary: true);
        Write(SaveLoadDataManager.Instance, placements);
        BlessManager.Instance.LoadFromRuntime(player);
        BingoManager.Instance.LoadFromRuntime(player);
        return true;
    }

    /// <summary>Applies the cards of the season. Does nothing in other modes.</summary>
    public static void ApplyFixedKarmaEffects(Player? player, IReadOnlyList<KarmaCardEffect>? effects)
    {
        if (player is null || SaveLoadDataManager.Instance.CurrentGameMode != GameModeType.BorderBlockade)
            return;
        foreach (KarmaCardEffect effect in effects ?? [])
            KarmaManager.Instance.ApplyFixedLoadoutEffect(effect, player);
    }

    /// <summary>Called before the first hero comes, since he is made from this board.</summary>
    internal static void LayBoard(SaveLoadDataManager save)
    {
        if (BorderBlockadeService.Instance.PendingRun?.raidBlessPlacements is { Count: > 0 } placements)
            Write(save, placements);
    }

    /// <summary>
    /// Called when the player has laid his board of blessings during the raid. False when he has laid none.
    /// </summary>
    internal static bool TryLayAgain(GameManager game)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.CurrentGameMode != GameModeType.BorderBlockade)
            return false;
        if (BorderBlockadeService.Instance.PendingRun?.raidBlessPlacements is not { Count: > 0 } placements)
        {
            Log.Warning("[BorderBlockade] there is no confirmed board of blessings");
            return false;
        }
        if (game.ActivePlayer is not { } hero)
        {
            Write(save, placements);
            return true;
        }
        TryApplyPendingRaidBoard(hero, placements);
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.GetBlessing,
            hero.Object.Position,
            category: EffectCategory.Player
        );
        return true;
    }

    /// <summary>Gives the season's cards to the first hero. Those after him take over all that he has.</summary>
    internal static void GiveCards(Player? hero) =>
        ApplyFixedKarmaEffects(hero, BorderBlockadeService.Instance.PendingRun?.config?.fixedKarmaEffects);

    static void Write(SaveLoadDataManager save, IReadOnlyList<BorderBlockadeRaidBlessPlacement> placements)
    {
        SaveLoadDataManager.RunRuntime run = save.Runtime;
        run.bingoSize = RaidBoardSize;
        run.bingo3x3 = new string?[RaidSlotCount];
        run.cursedSlots3x3 = new bool[RaidSlotCount];
        run.blessings = [];
        foreach (BorderBlockadeRaidBlessPlacement placement in placements)
        {
            if (placement.slotIndex is < 0 or >= RaidSlotCount || placement.blessItemId < 1)
                continue;
            if (DataManager.Instance.ItemDB.GetItemByID(placement.blessItemId) is not Bless known)
            {
                Log.Warning($"[BorderBlockade] the raid's blessing {placement.blessItemId} is unknown");
                continue;
            }
            var laid = new BlessSaveData
            {
                instanceId = $"{Guid.NewGuid()}",
                itemId = known.itemID,
                activeTags = [placement.fixedTag],
                customStateValue = known.defaultCustomStateValue,
            };
            run.blessings.Add(laid);
            run.bingo3x3[placement.slotIndex] = laid.instanceId;
        }
    }
}
