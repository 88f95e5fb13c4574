/// <summary>
/// The run in progress as it is played. Checkpoints copy it into the save, and loading makes it anew from there.
/// </summary>
public sealed class LiveRun(SaveLoadDataManager save)
{
    /// <summary>The things that a hero carries when he sets out.</summary>
    public const int FirstGold = 5,
        FirstKeys = 3,
        FirstPickaxes = 10;

    /// <summary>The keys in the save of a player who is in no run.</summary>
    const int KeysBetweenRuns = 2;

    readonly RunCurrencies _currencies = new(save);

    public SaveLoadDataManager.RunRuntime Runtime { get; } = new(save);

    SaveLoadDataManager.InventoryRuntime Inventory => Runtime.inventory;

    /// <inheritdoc cref="SaveLoadDataManager.CommitRuntimeIntoSave"/>
    public void Commit()
    {
        ActiveRunData run = save.ActiveRun;
        _currencies.Commit();
        run.inventory.items = [.. Inventory.items];
        run.inventory.stones = [.. Inventory.stones];

        CommitHero(run.player);

        run.runtimePlaySeconds = Runtime.playSeconds;
        run.runtimeStageLoop = Runtime.stageLoop;
        run.runtimeKarmaPoints = Runtime.karmaLevelPoints;
        run.runtimeKarmaGaugePoints = Runtime.karmaGaugePoints;
    }

    /// <summary>
    /// Copies the hero, his blessings and his board into the save, without the things that he carries.
    /// </summary>
    public void CommitHero(PlayerSave player)
    {
        SaveLoadDataManager.PlayerRuntime hero = Runtime.player1;
        if (GameManager.TryGetInstance(out GameManager? game)) // Some tests have only a save.
            hero.playerType = game.currentPlayerType;
        player.playerType = hero.playerType;
        player.playerId = HeroRecords.IdOf(hero.playerType);
        player.currentHp = hero.hp;
        player.currentShield = hero.shield;
        player.currentEnergy = hero.energy;
        player.bingoClampedHp = hero.hp >= 1 ? hero.bingoClampedHp : 0;
        player.isDefeated = hero.isDefeated;
        player.isReviveUsed = hero.isReviveUsed;
        player.isPassiveReviveUsed = hero.isPassiveReviveUsed;
        player.isUnhurtOver = hero.isUnhurtOver;
        player.revivalAttack = hero.revivalAttack;
        player.maxHpBonus = Runtime.consumableMaxHpBonusPercent;
        player.lostBlessings = Runtime.karmaBlessingDestroyedAttackStacks;
        player.acquiredKarmaCards = [.. Runtime.acquiredKarmaCards];
        player.gathered = [.. game?.ActivePlayer?.Gathered ?? []];
        save.Blessings.KeepOf(game?.ActivePlayer);
        SavedBoards.Keep(Runtime, player);
    }

    public void Load()
    {
        ActiveRunData run = save.ActiveRun;
        PlayerSave player = run.player;
        _currencies.Load();
        Inventory.items = [.. run.inventory.items];
        Inventory.stones = [.. run.inventory.stones];
        LoadBelongings();

        SaveLoadDataManager.PlayerRuntime hero = Runtime.player1;
        hero.hp = player.currentHp;
        hero.shield = player.currentShield;
        hero.energy = player.currentEnergy;
        hero.bingoClampedHp = player.currentHp >= 1 ? Math.Max(0, player.bingoClampedHp) : 0;
        hero.playerType = HeroRecords.TypeOf(player);
        hero.isDefeated = player.isDefeated;
        hero.isReviveUsed = player.isReviveUsed;
        hero.isPassiveReviveUsed = player.isPassiveReviveUsed;
        hero.isUnhurtOver = player.isUnhurtOver;
        hero.revivalAttack = Math.Max(0, player.revivalAttack);
        Runtime.consumableMaxHpBonusPercent = Math.Max(0, player.maxHpBonus);
        Runtime.karmaBlessingDestroyedAttackStacks = Math.Max(0, player.lostBlessings);
        Runtime.blessings = [.. player.ownedBlessings];
        Runtime.acquiredKarmaCards = [.. player.acquiredKarmaCards];

        SavedBoards.Load(Runtime, player);
        // Old saves don't name the size, since there was only one board then.
        Runtime.bingoSize =
            player.bingoSize >= 1 ? player.bingoSize
            : SavedBoards.Filled(Runtime.bingo) > 0 ? BoardSize.Large
            : BoardSize.Small;
        SavedBoards.ChooseSize(Runtime);
        player.bingoSize = Runtime.bingoSize;

        Runtime.karmaLevelPoints = WholePoints(run.runtimeKarmaPoints);
        Runtime.karmaGaugePoints = Math.Max(0, run.runtimeKarmaGaugePoints);
        Runtime.playSeconds = Math.Max(0, run.runtimePlaySeconds);
    }

    /// <summary>Begins a usual run. Only the first lessons begin otherwise.</summary>
    /// <param name="keepsBlessings">The hero takes the blessings on his board in the camp along.</param>
    public void Begin(bool keepsBlessings)
    {
        ForgetKarmaCards();
        Begin(
            FirstGold,
            FirstKeys,
            FirstPickaxes,
            clearStacks: true,
            resetBless: !keepsBlessings,
            resetBingo: !keepsBlessings,
            resetVitals: true,
            karmaPoints: 0,
            karmaGaugePoints: 0
        );
    }

    /// <inheritdoc cref="SaveLoadDataManager.InitRuntimeDefaults"/>
    public void Begin(
        int gold,
        int keys,
        int pickaxes,
        bool clearStacks,
        bool resetBless,
        bool resetBingo,
        bool resetVitals,
        float karmaPoints,
        float karmaGaugePoints
    )
    {
        _currencies.Set(gold, keys, pickaxes);
        Runtime.karmaLevelPoints = WholePoints(karmaPoints);
        Runtime.karmaGaugePoints = karmaGaugePoints > 0 ? karmaGaugePoints : 0;
        if (clearStacks)
            DropStacks();
        if (resetVitals)
            ResetHero();
        if (resetBless)
            ForgetBlessings();
        if (resetBingo)
            ClearBoards();
    }

    /// <inheritdoc cref="SaveLoadDataManager.ResetRunProgress"/>
    public void StartOver(bool isSaved, int floor, bool keepKarma, bool isFromKarmaShop)
    {
        ForgetRun(keepKarma, isFromKarmaShop);
        save.Progress.currentFloorInStage = floor;
        Begin(
            gold: 0,
            isFromKarmaShop ? 0 : FirstKeys,
            isFromKarmaShop ? 0 : FirstPickaxes,
            clearStacks: true,
            resetBless: true,
            resetBingo: true,
            resetVitals: true,
            // Karma that isn't kept was set to 0 above.
            Runtime.karmaLevelPoints,
            Runtime.karmaGaugePoints
        );
        if (isSaved)
            save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>Takes the run out of the save. Of the live run only the karma changes.</summary>
    public void ForgetRun(bool keepKarma, bool isFromKarmaShop)
    {
        ActiveRunData run = save.ActiveRun;
        ProgressSave progress = run.progress;
        EmptyRun.ForgetPlace(progress);
        EmptyRun.ForgetCampBlessing(progress);
        progress.currentFloorInStage = 0;
        progress.campReturnedFromDungeonThisRun = false;

        EmptyRun.ForgetIdentity(run);
        save.Checkpoints.Forget();
        if (!keepKarma)
        {
            run.runtimeKarmaPoints = 0;
            run.runtimeKarmaGaugePoints = 0;
            Runtime.karmaLevelPoints = 0;
            Runtime.karmaGaugePoints = 0;
        }
        run.runtimeStageLoop = 0;

        // The record stays, since it also holds the goods of the karma shop.
        run.inventory.gold = 0;
        run.inventory.items = [];
        run.inventory.stones = [];
        // These numbers stand only until the next checkpoint, which brings those of the live run.
        run.inventory.keys = isFromKarmaShop ? 0 : KeysBetweenRuns;
        run.inventory.pickaxes = isFromKarmaShop ? 0 : FirstPickaxes;
        run.player = new() { playerId = run.player.playerId, playerType = run.player.playerType };
    }

    /// <summary>
    /// Some things of the account lie among those of a run, such as coins of events. Older things of a run that come
    /// back bring none of them along: the player keeps what he has now.
    /// </summary>
    public void KeepAccountItems(RunInventory older)
    {
        HashSet<int> ofAccount = PersistentItemManager.Instance.InBag;
        older.items.RemoveAll(stack => ofAccount.Contains(stack.itemId));
        older.items.AddRange(Inventory.items.Where(stack => ofAccount.Contains(stack.itemId)));
    }

    public void ForgetKarmaCards()
    {
        KarmaManager.Instance.CleanUpAppliedEffects();
        Runtime.acquiredKarmaCards.Clear();
        Runtime.karmaBlessingDestroyedAttackStacks = 0;
        Runtime.consumableMaxHpBonusPercent = 0;
        save.Player1.acquiredKarmaCards.Clear();
    }

    /// <inheritdoc cref="SaveLoadDataManager.SyncRuntimeRunCurrencyFromActiveRun"/>
    public void TakeChangedCurrencies()
    {
        if (save.IsInitialized)
            _currencies.Load();
    }

    /// <summary>Items that belong to the account stay.</summary>
    void DropStacks()
    {
        HashSet<int> ofAccount = PersistentItemManager.Instance.InBag;
        Inventory.items.RemoveAll(stack => !ofAccount.Contains(stack.itemId));
        Inventory.stones.Clear();
        LoadBelongings();
    }

    void ResetHero()
    {
        SaveLoadDataManager.PlayerRuntime hero = Runtime.player1;
        hero.hp = 0;
        hero.shield = 0;
        hero.energy = 0;
        hero.bingoClampedHp = 0;
        // Otherwise the hero of the next run would lie dead from its first step.
        hero.ForgetRun();
        Runtime.consumableMaxHpBonusPercent = 0;
    }

    void ForgetBlessings()
    {
        Runtime.blessings.Clear();
        ForgetKarmaCards();
        save.Player1.ownedBlessings = [];
    }

    void ClearBoards()
    {
        PlayerSave player = save.Player1;
        player.bingoBoard = new string?[BoardSize.LargeSlots];
        player.cursedSlots = new bool[BoardSize.LargeSlots];
        player.bingoBoard3x3 = new string?[BoardSize.SmallSlots];
        player.cursedSlots3x3 = new bool[BoardSize.SmallSlots];
        SavedBoards.Load(Runtime, player);
    }

    void LoadBelongings()
    {
        Inventory.equipment = [.. save.Server.equipment];
        Inventory.ownedStones = [.. save.Server.stones];
    }

    static int WholePoints(float points) =>
        float.IsFinite(points) ? (int)Math.Clamp(Math.Floor(points), 0d, int.MaxValue) : 0;
}
