/// <summary>
/// The power fails at random moments around a choice of karma cards, and on the way to the next floor. After each
/// restart every level must be owed, offered or answered once, with the same cards as before, and the hero must have
/// each chosen card once.
/// </summary>
sealed class CardKills(int kills)
{
    const int LastLevel = 10,
        LastFloor = 8,
        LongestLifeSeconds = 12;

    readonly Random _chance = new(7);

    /// <summary>The cards that each offer of this run has shown, by its key.</summary>
    readonly Dictionary<string, string> _shown = [];
    readonly Findings _wrong = new();
    Device _device;
    int _runs,
        _answers,
        _answersOnDisk;

    [Trial(
        "--card-kills",
        "cuts the power around a choice of karma cards, and checks that each level was answered once"
    )]
    public static int Run(int kills = 3) => new CardKills(kills).Try();

    int Try()
    {
        var wall = new WallClock();
        using var server = new OwnServer(wall);
        _device = new Device(_chance, wall, server);
        for (int kill = 0; kill <= kills; kill++)
            _device.Live("ground", kill + 1, driver => Live(driver, kill));
        _device.ExpectCuts(kills, _wrong);
        _wrong.Expect(_answers >= kills / 3, $"only {_answers} choices were answered");
        return _wrong.Tell(
            new
            {
                kills,
                cuts = _device.Cuts,
                runs = _runs,
                answers = _answers,
            }
        );
    }

    void Live(GameDriver driver, int kill)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        Check(save, kill);
        bool isLast = kill == kills,
            isRunOver = kill == 0 || save.Runtime.karmaLevelPoints >= LastLevel;
        if (isLast || isRunOver)
            _answers += Answers(save);
        if (isLast)
            return;
        if (isRunOver)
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
        if (_chance.Next(4) > 0)
            _device.CutAt(_chance.Next(1, 12));
        Play(driver, save);
    }

    void Check(SaveLoadDataManager save, int kill)
    {
        if (Problem(save) is { } problem)
            _wrong.Add($"kill {kill}: {problem}");
        else if (Answers(save) < _answersOnDisk)
            _wrong.Add($"kill {kill}: {_answersOnDisk} levels were answered, and {Answers(save)} are left");
    }

    /// <summary>Wins karma at random, and answers each choice of cards that it brings, until the power goes.</summary>
    void Play(GameDriver driver, SaveLoadDataManager save)
    {
        KarmaManager karma = driver.Find<KarmaManager>();
        var bot = new Bot(driver, _chance);
        double end = driver.Game.Clock.RealTime + _chance.NextDouble() * LongestLifeSeconds;
        while (driver.Game.Clock.RealTime < end && _device.HasPower)
        {
            GameManager.Instance.ActivePlayer?.HealthSystem.SetCheatImmortal(true);
            if (!karma.Choices.IsAsking && _chance.Next(60) == 0)
                karma.AddKarmaProgress(_chance.Next(1, 40), save: true, emitEvent: true);
            // Also while cards are still to come.
            if (!karma.Choices.IsAsking && _chance.Next(400) == 0 && save.CurrentFloorInStage < LastFloor)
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
