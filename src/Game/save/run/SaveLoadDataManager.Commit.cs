/// <summary>The live run into the save, and back.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>Writes no file.</summary>
    public void CommitRuntimeIntoSave()
    {
        (RunRuntime live, ActiveRunData run) = (Runtime, ActiveRun);
        // Refreshes only the server's counts in the live inventory. Gold, keys, pickaxes and the
        // stacks are not touched by it and are committed below.
        ReconcileAuthorityRuntimeFromServer(live);
        CommitCurrencies(live.inventory, run.inventory);
        // The save gets a list of its own, so a stack added to or removed from the live list later
        // doesn't show up in the save before the next commit.
        run.inventory.items = [.. live.inventory.items];
        run.inventory.stones = [.. live.inventory.stones];

        CommitHero(live, run.player);
        Blessings.TakeFrom(GameManager.TryGetInstance(out GameManager? game) ? game.ActivePlayer : null);

        run.runtimePlaySeconds = Math.Max(0, live.playSeconds);
        run.runtimeStageLoop = Math.Max(0, live.stageLoop);
        run.runtimeKarmaPoints = Math.Max(0, live.karmaLevelPoints);
        run.runtimeKarmaGaugePoints = Math.Max(0, live.karmaGaugePoints);
    }

    /// <summary>
    /// The reverse of CommitRuntimeIntoSave: it overwrites the live run, so live changes that
    /// weren't committed are lost.
    /// </summary>
    public void LoadSaveIntoRuntime()
    {
        (RunRuntime live, ActiveRunData run, PlayerSave player) = (Runtime, ActiveRun, ActiveRun.player);
        SetCurrencies(run.inventory.gold, run.inventory.keys, run.inventory.pickaxes);
        live.inventory.items = [.. run.inventory.items];
        live.inventory.stones = [.. run.inventory.stones];
        ReconcileAuthorityRuntimeFromServer(live);
        // Equipment and owned stones come from the server's data, not from the run, and
        // CommitRuntimeIntoSave doesn't write them back.
        live.inventory.equipment = [.. Server.equipment];
        live.inventory.ownedStones = [.. Server.stones];

        live.player1.hp = player.currentHp;
        // Clamped health only means something for a living hero. With health 0 and 30 clamped, 0
        // is loaded; CommitHero keeps the same rule.
        live.player1.bingoClampedHp = player.currentHp >= 1 ? Math.Max(0, player.bingoClampedHp) : 0;
        live.player1.shield = player.currentShield;
        live.player1.energy = player.currentEnergy;
        live.player1.playerType = NormalizePlayerType(player);
        (live.player1.isDefeated, live.player1.isReviveUsed) = (player.isDefeated, player.isReviveUsed);
        live.blessings = [.. player.ownedBlessings];
        live.acquiredKarmaCards = [.. player.acquiredKarmaCards];

        // The boards must be loaded before the size is settled, because both steps below count
        // their filled slots.
        LoadBoards(live, player);
        // Saves from before there were two boards name none.
        live.bingoSize = player.bingoSize >= 1 ? player.bingoSize : CountNonEmptyStringSlots(live.bingo) > 0 ? 4 : 3;
        // The slots can overrule the saved size: size 4 with an empty large board and two filled
        // slots on the 3x3 one becomes 3. When the counts are equal, a 4 stays and anything else
        // becomes 3.
        ReconcileRuntimeBingoSizeWithPopulatedArrays(live);
        // The settled size goes back into the save, so that both sides agree without waiting for a
        // commit.
        player.bingoSize = live.bingoSize;

        live.karmaLevelPoints = WholePoints(run.runtimeKarmaPoints);
        live.karmaGaugePoints = Math.Max(0, run.runtimeKarmaGaugePoints);
        live.playSeconds = Math.Max(0, run.runtimePlaySeconds);
    }

    /// <summary>After the save's gold, keys and pickaxes were changed directly.</summary>
    public void SyncRuntimeRunCurrencyFromActiveRun()
    {
        if (IsInitialized) SetCurrencies(ActiveRun.inventory.gold, ActiveRun.inventory.keys, ActiveRun.inventory.pickaxes);
    }

    /// <summary>Keeps the board of a save that was taken before the run was reset.</summary>
    public void RestoreRuntimeBingoStateFromSnapshot(GameSaveData? snapshot)
    {
        if (snapshot is null) return;
        // Only the boards and their size are taken from the snapshot. The size isn't checked
        // against the filled slots here: anything but 4 becomes 3.
        LoadBoards(Runtime, snapshot.activeRun.player);
        Runtime.bingoSize = snapshot.activeRun.player.bingoSize == 4 ? 4 : 3;
    }

    /// <summary>What normal runs get from the karma shop comes on top.</summary>
    void SetCurrencies(int gold, int keys, int pickaxes)
    {
        (InventoryRuntime live, RunInventory saved) = (Runtime.inventory, ActiveRun.inventory);
        (live.gold, live.keys, live.pickaxes) = (gold, keys, pickaxes);
        // Other modes get the plain amounts. CommitCurrencies makes the same distinction, and the
        // two must stay in step, or a grant would be added without being taken off again.
        if (CurrentGameMode != GameModeType.Normal) return;
        // With 100 gold saved and 50 granted, the live run holds 150.
        live.gold += saved.karmaShopGrantGold;
        live.keys += saved.karmaShopGrantKeys;
        live.pickaxes += saved.karmaShopGrantPickaxes;
    }

    void CommitCurrencies(InventoryRuntime live, RunInventory saved)
    {
        if (CurrentGameMode == GameModeType.Normal)
        {
            // Undoes SetCurrencies: 150 live with a grant of 50 is saved as 100 and 50. With 120
            // live, 70 and 50 are saved, so what was earned is spent before the grant.
            saved.gold = WithoutGrant(live.gold, ref saved.karmaShopGrantGold);
            saved.keys = WithoutGrant(live.keys, ref saved.karmaShopGrantKeys);
            saved.pickaxes = WithoutGrant(live.pickaxes, ref saved.karmaShopGrantPickaxes);
        }
        else (saved.gold, saved.keys, saved.pickaxes) = (Math.Max(0, live.gold), Math.Max(0, live.keys), Math.Max(0, live.pickaxes));
    }

    /// <summary>A grant that is partly spent shrinks to what is left of it, or loading would give it again in full.</summary>
    static int WithoutGrant(int held, ref int grant)
    {
        held = Math.Max(0, held);
        // With 30 held and a grant of 50, the grant becomes 30 and 0 is returned, so loading gives
        // 30 again. The result can't be negative, as the grant is never larger than what is held.
        grant = Math.Min(grant, held);
        return held - grant;
    }

    void CommitHero(RunRuntime live, PlayerSave player)
    {
        PlayerRuntime hero = live.player1;
        // The hero that the game is playing wins over the one in the runtime, which is corrected
        // too. Without a GameManager the runtime's own type is saved.
        if (GameManager.TryGetInstance(out GameManager? game)) hero.playerType = game.currentPlayerType;
        (player.playerType, player.playerId) = (hero.playerType, BuildLegacyPlayerId(hero.playerType));
        (player.currentHp, player.currentShield, player.currentEnergy) = (hero.hp, hero.shield, hero.energy);
        player.bingoClampedHp = hero.hp >= 1 ? hero.bingoClampedHp : 0;
        (player.isDefeated, player.isReviveUsed) = (hero.isDefeated, hero.isReviveUsed);
        player.acquiredKarmaCards = [.. live.acquiredKarmaCards];
        player.bingoSize = live.bingoSize;
        (player.bingoBoard, player.cursedSlots) = (Board(live.bingo, 16), Board(live.cursedSlots, 16));
        (player.bingoBoard3x3, player.cursedSlots3x3) = (Board(live.bingo3x3, 9), Board(live.cursedSlots3x3, 9));
    }

    /// <summary>
    /// Loads both boards, whichever is in play, so that the size can be settled from what is on
    /// them.
    /// </summary>
    static void LoadBoards(RunRuntime live, PlayerSave player)
    {
        (live.bingo, live.cursedSlots) = (Board(player.bingoBoard, 16), Board(player.cursedSlots, 16));
        (live.bingo3x3, live.cursedSlots3x3) = (Board(player.bingoBoard3x3, 9), Board(player.cursedSlots3x3, 9));
    }

    /// <summary>
    /// NaN and infinity give 0, 3.7 gives 3 and -2 gives 0. The clamping is done in double, which
    /// holds int.MaxValue exactly, so 3 billion becomes int.MaxValue before the cast.
    /// </summary>
    static int WholePoints(float points) => float.IsFinite(points) ? (int)Math.Clamp(Math.Floor(points), 0d, int.MaxValue) : 0;
}
