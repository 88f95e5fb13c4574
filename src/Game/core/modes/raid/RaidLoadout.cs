using Engine;

/// <summary>What every hero of a raid brings along: the board that the player has laid for it, without curses, and the cards of its season.</summary>
static class RaidLoadout
{
    const int Slots = 9;

    /// <summary>Before the first hero comes, who is made from it.</summary>
    public static void LayBoard(SaveLoadDataManager save)
    {
        if (BorderBlockadeService.PendingRun?.raidBlessPlacements is { Count: > 0 } placements) Write(save, placements);
    }

    /// <summary>He has laid it only now, in the raid. False when there is none.</summary>
    public static bool TryLayAgain(GameManager game)
    {
        if (SaveLoadDataManager.Instance is not { CurrentGameMode: GameModeType.BorderBlockade } save) return false;
        if (BorderBlockadeService.PendingRun?.raidBlessPlacements is not { Count: > 0 } placements)
        {
            Log.Warning("[BorderBlockade] 확정된 레이드 축복 배치를 찾지 못했습니다.");
            return false;
        }
        game.ActivePlayer?.currentPlayerBlesses?.ClearAllArtifacts(clearDictionary: true);
        Write(save, placements);
        if (game.ActivePlayer is not { } hero) return true;
        BlessManager.Instance?.LoadFromRuntime(hero);
        BingoManager.Instance?.LoadFromRuntime(hero);
        ObjectPoolManager.Instance?.Get<Effect>((int)PlayerEffectType.GetBlessing, hero.Object.Position, category: EffectCategory.Player);
        return true;
    }

    /// <summary>To the first hero. Those after him take over all that he has.</summary>
    public static void GiveCards(Player? hero)
    {
        if (hero is null || SaveLoadDataManager.Instance is not { CurrentGameMode: GameModeType.BorderBlockade }) return;
        foreach (KarmaCardEffect card in BorderBlockadeService.PendingRun?.config?.fixedKarmaEffects ?? []) KarmaManager.Instance?.ApplyFixedLoadoutEffect(card, hero);
    }

    static void Write(SaveLoadDataManager save, List<BorderBlockadeRaidBlessPlacement> placements)
    {
        SaveLoadDataManager.RunRuntime run = save.Runtime;
        (run.bingoSize, run.bingo3x3, run.cursedSlots3x3, run.blessings) = (3, new string?[Slots], new bool[Slots], []);
        foreach (BorderBlockadeRaidBlessPlacement placement in placements)
        {
            if (placement.slotIndex is < 0 or >= Slots || DataManager.Instance?.ItemDB?.GetItemByID(placement.blessItemId) is not Bless known) continue;
            var laid = new BlessSaveData { instanceId = $"{Guid.NewGuid()}", itemId = known.itemID, activeTags = [placement.fixedTag], customStateValue = known.defaultCustomStateValue };
            run.blessings.Add(laid);
            run.bingo3x3[placement.slotIndex] = laid.instanceId;
        }
    }
}
