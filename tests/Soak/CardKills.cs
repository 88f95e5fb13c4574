/*
 * One device lives through several games, and its files carry the save from one to the next. Each
 * life first checks the loaded run against what earlier lives saw, then begins a run or goes on
 * with the old one, and plays for up to twelve seconds while the power may go. The dictionary of
 * shown cards and the count of answers on the disk outlive the games, and are what a restart is
 * judged by. Problem compares levels, cards and possessions within the save.
 */
using System.Text.Json;

/// <summary>
/// The power goes at random moments around a choice of karma cards. After each restart every level must be owed,
/// offered or answered once, with the cards that it had before, and the hero must have each card that was taken once.
/// </summary>
static class CardKills
{
    const int LastLevel = 10;

    [Trial(
        "--card-kills",
        "cuts the power around a choice of karma cards, and looks whether each level was answered once"
    )]
    public static int Run(int kills = 3)
    {
        var (chance, wall, shown, wrong) = (
            new Random(7),
            new WallClock(),
            new Dictionary<string, string>(),
            new Findings()
        );
        using var server = new OwnServer(wall);
        var device = new Device(chance, wall, server);
        (int runs, int answers, int onDisk) = (0, 0, 0);
        // One life more than there are kills: the last one only checks what the one before left
        // behind, and returns.
        for (int kill = 0; kill <= kills; kill++)
            device.Live("ground", kill + 1, driver =>
            {
                SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                KarmaManager karma = driver.Find<KarmaManager>();
                save.InitializeFromLocal();
                // Answers may have grown since onDisk was taken, because play went on saving, but
                // they must not have shrunk.
                string? problem = Problem(save, shown)
                    ?? (Answers(save) < onDisk ? $"{onDisk} levels were answered, and {Answers(save)} are left" : null);
                wrong.Expect(problem is null, $"kill {kill}: {problem}");
                if (kill == kills)
                    return;
                // The first life has no run to go on with, and one that reached level 10 is
                // replaced by a new one.
                if (kill == 0 || save.Runtime.karmaLevelPoints >= LastLevel)
                {
                    answers += Answers(save);
                    runs++;
                    StageEntry.Begin(new() { chapterId = StageManager.FirstChapterId });
                    // Cards of the old run must not be held against offers of the new one.
                    shown.Clear();
                }
                else
                    GoOn(driver);
                // Saving is finished before the answers are counted, and the cut is set only after
                // that. So onDisk is a number that the next life must find at least.
                driver.FinishSaving();
                onDisk = Answers(save);
                // Some powers hold until somebody goes home.
                if (chance.Next(4) > 0)
                    device.CutAt(chance.Next(1, 12));
                var bot = new Bot(driver, chance);
                // The loop has no step of its own: driver.Step moves the clock that ends it.
                // Losing the power ends it early.
                for (
                    double end = driver.Game.Clock.RealTime + chance.NextDouble() * 12;
                    driver.Game.Clock.RealTime < end && device.HasPower;

                )
                {
                    if (GameManager.Instance.ActivePlayer?.HealthSystem is { } health)
                        health.SetCheatImmortal(true);
                    // About one step in sixty adds 1 to 39 progress, but not while a choice is
                    // open.
                    if (!karma.Choices.IsAsking && chance.Next(60) == 0)
                        karma.AddKarmaProgress(chance.Next(1, 40), save: true, emitEvent: true);
                    if (bot.IsAsked)
                        bot.Step();
                    driver.Step();
                    // After every step, so that cards are known even if the power went before
                    // their offer was saved. Should the offer come back under the same key, it
                    // must show the same cards.
                    Remember(save, shown);
                }
            });
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    cuts = device.Cuts,
                    runs,
                    answers,
                    wrong = wrong.Count,
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>In the room where the power went.</summary>
    static void GoOn(GameDriver driver)
    {
        GameManager game = driver.Find<GameManager>();
        // The hero's type is taken from the save and the stage rebuilt from it before the saved
        // room starts.
        game.SyncPlayerTypeFromSave();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.SetAutoCommitSuppressed(false);
        game.SetState(GameManager.GameState.InRun);
        driver.Find<StageManager>().BuildFromSave();
        game.StartSavedRoom();
    }

    static int Answers(SaveLoadDataManager save) => save.ActiveRun.karmaOfferSnapshots.Count(offer => offer.IsResolved);

    static void Remember(SaveLoadDataManager save, Dictionary<string, string> shown)
    {
        // TryAdd keeps the cards that were seen first. Overwriting them would hide a change.
        foreach (KarmaOfferSnapshotData offer in save.ActiveRun.karmaOfferSnapshots)
            shown.TryAdd(offer.offerKey, Cards(offer));
    }

    static string Cards(KarmaOfferSnapshotData offer) =>
        string.Join(
            " ",
            offer.cards.Select(card => $"{card.positiveEffectId}/{card.negativeEffectId}/{card.negativeDurationFloors}")
        );

    /// <summary>Null when all is as it should be.</summary>
    static string? Problem(SaveLoadDataManager save, Dictionary<string, string> shown)
    {
        ActiveRunData run = save.ActiveRun;
        // Owed levels and offered ones together must be 1, 2, 3 and so on up to the level reached,
        // each once. With level 3 reached, owed 3 and offers for 1 and 2 pass. A level both owed
        // and offered gives 1 2 2 3, and a lost one 1 3; both fail.
        int[] known =
        [
            .. run.owedKarmaChoiceLevels.Concat(run.karmaOfferSnapshots.Select(offer => offer.karmaLevel)).Order(),
        ];
        int[] reached = [.. Enumerable.Range(1, save.Runtime.karmaLevelPoints)];
        if (!known.SequenceEqual(reached))
            return $"level {reached.Length} was reached, and the run knows {string.Join(" ", known)}";
        foreach (KarmaOfferSnapshotData offer in run.karmaOfferSnapshots)
            if (shown.TryGetValue(offer.offerKey, out string? before) && before != Cards(offer))
                return $"{offer.offerKey} showed\n{before}\nand shows\n{Cards(offer)}";
        // Offers with a negative index had no card taken. Both lists are sorted, since the order
        // of taking doesn't matter, but doubles stay, so a card that was given twice shows.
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
