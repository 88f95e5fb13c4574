/// <summary>
/// The power fails at random moments around a choice of karma cards, and on the way to the next floor. After each
/// restart every level must be owed, offered or answered once, with the same cards as before, and the hero must have
/// each chosen card once.
/// </summary>
sealed class CardKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const int LastLevel = 10,
        LastFloor = 8,
        LongestLifeSeconds = 12;

    /// <summary>The cards that each offer of this run has shown, by its key.</summary>
    readonly Dictionary<string, string> _shown = [];
    int _runs,
        _answers,
        _answersOnDisk;

    [Trial(
        "--card-kills",
        "cuts the power around a choice of karma cards, and checks that each level was answered once"
    )]
    public static int Run(int kills = 3, int seed = 7) => new CardKills(kills, seed).Try();

    protected override object Figures => new { runs = _runs, answers = _answers };
    protected override bool IsCompared => true;

    protected override void Begin(GameDriver driver) => driver.Find<SaveLoadDataManager>().InitializeFromLocal();

    protected override void Compare(GameDriver driver)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        if (Problem(save) is { } problem)
            Wrong.Add($"life {Life}: {problem}");
        else if (Answers(save) < _answersOnDisk)
            Wrong.Add($"life {Life}: {_answersOnDisk} levels were answered, and {Answers(save)} are left");
        if (IsLast || IsRunOver(save))
            _answers += Answers(save);
        if (IsLast)
            Wrong.Expect(_answers >= Kills / 3, $"only {_answers} choices were answered");
    }

    protected override void Play(GameDriver driver)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        if (IsRunOver(save))
        {
            _runs++;
            StageEntry.Begin(new() { chapterId = StageManager.FirstChapterId });
            _shown.Clear();
        }
        else
            GoOn(driver);
        driver.FinishSaving();
        _answersOnDisk = Answers(save);
        // In one game of four the power doesn't fail.
        if (Chance.Next(4) > 0)
            Device.CutAt(Chance.Next(1, 12));
        WinKarma(driver, save);
    }

    bool IsRunOver(SaveLoadDataManager save) => Life == 0 || save.Runtime.karmaLevelPoints >= LastLevel;

    /// <summary>Wins karma at random, and answers each choice of cards that it brings, until the power goes.</summary>
    void WinKarma(GameDriver driver, SaveLoadDataManager save)
    {
        KarmaManager karma = driver.Find<KarmaManager>();
        var bot = new Bot(driver, Chance);
        double end = driver.Game.Clock.RealTime + Chance.NextDouble() * LongestLifeSeconds;
        while (driver.Game.Clock.RealTime < end && Device.HasPower)
        {
            GameManager.Instance.ActivePlayer?.HealthSystem.SetCheatImmortal(true);
            if (!karma.Choices.IsAsking && Chance.Next(60) == 0)
                karma.AddKarmaProgress(Chance.Next(1, 40), save: true, emitEvent: true);
            // Also while cards are still to come.
            if (!karma.Choices.IsAsking && Chance.Next(400) == 0 && save.CurrentFloorInStage < LastFloor)
                GameManager.Instance.MoveToNextFloor();
            if (bot.IsAsked)
                bot.Step();
            driver.Step();
            Remember(save);
        }
    }

    /// <summary>Continues the run in the room where the power failed.</summary>
    static void GoOn(GameDriver driver)
    {
        GameManager game = driver.Find<GameManager>();
        game.SyncPlayerTypeFromSave();
        game.SetState(GameManager.GameState.InRun);
        driver.Find<StageManager>().BuildFromSave();
        game.StartSavedRoom();
    }

    static int Answers(SaveLoadDataManager save) => save.ActiveRun.karmaOfferSnapshots.Count(offer => offer.IsResolved);

    void Remember(SaveLoadDataManager save)
    {
        foreach (KarmaOfferSnapshotData offer in save.ActiveRun.karmaOfferSnapshots)
            _shown.TryAdd(offer.offerKey, Cards(offer));
    }

    static string Cards(KarmaOfferSnapshotData offer) =>
        string.Join(
            " ",
            offer.cards.Select(card => $"{card.positiveEffectId}/{card.negativeEffectId}/{card.negativeDurationFloors}")
        );

    /// <summary>What is wrong with the karma cards in the save, or null.</summary>
    string? Problem(SaveLoadDataManager save)
    {
        ActiveRunData run = save.ActiveRun;
        int[] known =
        [
            .. run.owedKarmaChoiceLevels.Concat(run.karmaOfferSnapshots.Select(offer => offer.karmaLevel)).Order(),
        ];
        int[] reached = [.. Enumerable.Range(1, save.Runtime.karmaLevelPoints)];
        if (!known.SequenceEqual(reached))
            return $"level {reached.Length} was reached, and the run knows {string.Join(" ", known)}";
        foreach (KarmaOfferSnapshotData offer in run.karmaOfferSnapshots)
            if (_shown.TryGetValue(offer.offerKey, out string? before) && before != Cards(offer))
                return $"{offer.offerKey} showed\n{before}\nand shows\n{Cards(offer)}";
        string[] taken =
        [
            .. run
                .karmaOfferSnapshots.Where(offer => offer.selectedIndex >= 0)
                .Select(offer => offer.cards[offer.selectedIndex].positiveEffectId)
                .Order(),
        ];
        string[] has = [.. save.Runtime.acquiredKarmaCards.Select(card => card.positiveId ?? "").Order()];
        return taken.SequenceEqual(has) ? null : $"he took {string.Join(" ", taken)} and has {string.Join(" ", has)}";
    }
}
