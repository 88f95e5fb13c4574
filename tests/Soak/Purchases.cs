/*
 * Repeats one round: into a run, karma won, the run given up, home, Hazel's counter, the lobby.
 * The levels bought at the counter are kept in an array that the next round compares with the
 * levels in its run, and after the way home they must all be zero again. Until moves the game on
 * and throws when a wait takes too long; the round is then counted as stuck and the game restarted
 * in the lobby. Expect only counts and prints, so a round goes on after a wrong result.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// Out into a run, home again, and to Hazel's counter. What was bought there must be felt in the next run and not in
/// the one after, and no karma may be lost.
/// </summary>
static class Purchases
{
    /// <summary>
    /// The limit for each single wait, by the game's real time and not by the wall clock.
    /// </summary>
    const double LongestSeconds = 60;
    /// <summary>
    /// Exclusive, so a run wins 0 to 11 karma.
    /// </summary>
    const int Most = 12;

    /// <summary>
    /// Its order is the order of the numbers in each array of levels, so two such arrays can be
    /// compared place by place.
    /// </summary>
    static readonly IReadOnlyList<KarmaShopStatType> _stats =
    [
        .. Enum.GetValues<KarmaShopStatType>().Where(static stat => stat != KarmaShopStatType.None),
    ];

    [Trial(
        "--purchases",
        "goes out that often and spends the karma at Hazel's counter in between, and looks whether each run has "
            + "what was bought for it"
    )]
    public static int Play(int runs = 2, int seed = 1)
    {
        var chance = new Random(seed);
        var wall = new RestedClock();
        (int levels, int goods, int wrong, int stuck, int exceptions) = (0, 0, 0, 0, 0);
        using GameDriver driver = GameDriver.Start("1.Game", seed: seed, wallClock: wall);
        GameManager game = driver.Find<GameManager>();
        KarmaManager karma = driver.Find<KarmaManager>();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        var shopper = new Shopper(driver, chance);
        int lowest = 0,
            changes = 0;
        // Starts at zero and only falls, so it shows whether karma was ever below zero, even for a
        // moment between two checks.
        karma.OnKarmaChanged += level => lowest = Math.Min(lowest, level);
        karma.OnShopStateChanged += () => changes++;
        driver.SignIn();
        Until(() => IsIn(GameManager.GameState.Camp), "the start");
        // Taken before anything is bought: ExpectStrength multiplies these two by the bonuses.
        float health = game.ActivePlayer.MaxHp,
            attack = Stat(StatType.Attack);
        int[] bought = new int[_stats.Count];
        for (int run = 0; run < runs; run++)
            try
            {
                wall.Rest(TimeSpan.FromHours(5));
                Task<bool> fed = driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
                Until(() => fed.IsCompleted, "the meal");
                game.OnStageClear();
                Until(() => IsIn(GameManager.GameState.InRun), "the way into the run");
                Expect(
                    Levels().SequenceEqual(bought),
                    $"bought were {string.Join(" ", bought)}, and the run has {string.Join(" ", Levels())}"
                );
                ExpectStrength();

                int karmaWon = chance.Next(Most);
                karma.AddKarmaShopPointsDirect(karmaWon, save: true, emitEvent: true);
                game.RunEnd.GiveUp();
                Until(GoHome, "the way home");
                // Equality also demands that nothing left over from the last visit to the counter
                // is still there.
                Expect(
                    (int)karma.CurrentKarmaPoints == karmaWon,
                    $"{karmaWon} karma was won, and he woke up with {karma.CurrentKarmaPoints}"
                );
                Expect(Levels().All(level => level == 0), $"he woke up with {string.Join(" ", Levels())}");
                bought = new int[_stats.Count];
                ExpectStrength();

                // Set back just before the shopping, so that changes from the way home aren't
                // taken for purchases.
                changes = 0;
                Until(shopper.Step, "Hazel's counter");
                // What changed the shop without raising a level counts as goods: 5 changes and 3
                // levels make 2 goods.
                bought = Levels();
                (levels, goods) = (levels + bought.Sum(), goods + changes - bought.Sum());
                // A level costs the sum of its steps: with costs 1, 2 and 3, level 2 comes to 3.
                // The goods aren't in this sum, which is why the check below allows less karma to
                // be left than the levels explain.
                int spent = karma.shopCatalog.statUpgrades.Sum(sold =>
                    sold.levelCosts.Take(karma.GetShopPermanentLevel(sold.type)).Sum()
                );
                Expect(
                    karma.CurrentKarmaPoints + spent <= karmaWon && lowest == 0,
                    $"of {karmaWon} karma {karma.CurrentKarmaPoints} is left, and the levels cost {spent}"
                );
                game.ProceedCampToLobby();
                Until(Arrive, "the lobby");
            }
            catch (TimeoutException problem)
            {
                stuck++;
                Console.Error.WriteLine($"run {run}: {problem.Message}");
                // Clears the flags of a transition that may have hung before the restart. The
                // levels are then read afresh, so that the next round is measured by what the
                // restart left and not by the broken round.
                game.onTransition = game.onGameStop = false;
                game.RestartRun(CampHub.Lobby);
                bought = Levels();
            }
            finally
            {
                exceptions += driver.Log.Errors.Count;
                foreach (string error in driver.Log.Errors)
                    Console.Error.WriteLine($"run {run}: {error}");
                // Emptied after each round, or the next one would count the same errors again.
                driver.Log.Errors.Clear();
                driver.Log.Warnings.Clear();
            }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    runs,
                    seed,
                    levels,
                    goods,
                    wrong,
                    stuck,
                    exceptions,
                }
            )
        );
        return wrong + stuck + exceptions == 0 ? 0 : 1;

        int[] Levels() => [.. _stats.Select(karma.GetShopPermanentLevel)];
        float Stat(StatType stat) => game.ActivePlayer?.AttributeSystem?.GetCalculateStat(stat) ?? 0;
        bool IsIn(GameManager.GameState state) => game.CurrentState == state && !game.InGamePlayPauseCheck();

        void ExpectStrength()
        {
            // A base of 100 with a bonus of 0.1 should give 110; a difference below 1 is let pass.
            float healthNow = health * (1 + karma.Levels.ValueOf(KarmaShopStatType.Hp)),
                attackNow = attack * (1 + karma.Levels.ValueOf(KarmaShopStatType.Attack));
            Expect(
                Math.Abs((game.ActivePlayer?.MaxHp ?? 0) - healthNow) < 1
                    && Math.Abs(Stat(StatType.Attack) - attackNow) < 1,
                $"health {game.ActivePlayer?.MaxHp} and attack {Stat(StatType.Attack)} should be {healthNow} and "
                    + $"{attackNow}"
            );
        }

        void Expect(bool isRight, string problem)
        {
            if (isRight)
                return;
            wrong++;
            Console.Error.WriteLine(problem);
        }

        // The shopper moves at each call, since he stands first; the other conditions are looked
        // at only once he is done.
        bool Arrive() =>
            shopper.Step()
            && IsIn(GameManager.GameState.Camp)
            && game.CurrentRoom?.roomData?.roomType == RoomType.Lobby
            && save.ActiveRun.inventory.karmaShopPendingResonanceStones == 0
            && UIManager.Instance.CurrentOpenPopup is null;

        // Called once a step, it presses whatever stands in the way at that moment, and is done
        // when the camp is no longer covered.
        bool GoHome()
        {
            if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
                driver.Click(question.GiveUpButton);
            if (
                driver.Find<TransitionCanvasManager>().resultPanel?.defeatConfirmButton is
                { Object.IsActive: true, isPressable: true } confirm
            )
                driver.Click(confirm);
            return IsIn(GameManager.GameState.Camp) && !driver.Find<TransitionCanvasManager>().IsCovered;
        }

        // Asks before the first step, so something that is already true costs no time. The wall
        // clock is moved by one step's length along with the game, and so keeps pace with it.
        void Until(Func<bool> happened, string where)
        {
            for (double latest = driver.Game.Clock.RealTime + LongestSeconds; !happened(); driver.Step())
            {
                if (driver.Game.Clock.RealTime > latest)
                    throw new TimeoutException(
                        $"no end: {where}, {UIManager.Instance.CurrentOpenPopup} is open in {game.CurrentRoom}"
                    );
                wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
            }
        }
    }
}
