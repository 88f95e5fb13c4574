/*
 * Measures how often a crowd of foes hits a bot that plays in three ways, and fails the trial if
 * mere fleeing isn't enough to stay unhurt. Run makes one instance for each way, and its counters
 * add up over the rooms of that way. Play lets Fill furnish a room, then after each step of the
 * game it moves the observers and the hand on and compares the hero's cell with that of the step
 * before. Hits are taken from the blow log once the room's time is over, so Run may read the
 * totals only after its last Play.
 */
using Engine;

/// <summary>
/// An ordinary hand among several foes at once, in small rooms full of barrels. Each blow alone could be left, but
/// together they could close every way out.
/// </summary>
sealed class Crowds(string way, int seconds, bool isTold)
{
    const int Columns = 8,
        Rows = 7,
        MostBarrels = 7,
        FewestFoes = 3,
        MostFoes = 5;

    /// <summary>Red that comes so soon after a flight leaves no time for anything but the next one.</summary>
    const double BreathSeconds = 0.5,
        MostBreathless = 0.05;

    /// <summary>Where barrels leave a dead end, even a single foe can't be escaped.</summary>
    const double MostHitsAMinute = 0.3;

    /// <summary>
    /// Fleeing and fighting use a careful hand, striking a careless one; only the fleeing hand
    /// doesn't strike.
    /// </summary>
    const string Flees = "flees",
        Fights = "fights",
        Strikes = "strikes";

    /// <summary>Those of the first stage.</summary>
    static readonly string[] _foes =
    [
        "skeleton",
        "ghoul",
        "muddy-ghoul",
        "bat",
        "wizard",
        "shadow",
        "monster-totem",
        "panic",
        "stalker",
        "tomb-stone",
        "vampire-bat",
    ];

    /// <summary>
    /// Hits by the name of the attack, over the rooms of one way.
    /// </summary>
    readonly Dictionary<string, int> _by = [];
    int _flights,
        _breathless;
    /// <summary>
    /// Seconds summed over foes: two foes beside the hero for one second add two.
    /// </summary>
    double _beside,
        _waited;

    /// <param name="show">Draws how each hit came about.</param>
    [Trial(
        "--crowds",
        "lets three to five foes of the first stage drive an ordinary hand into corners. Reports who hits it when it "
            + "only flees, when it fights and when it only strikes, how often a flight ends in the next red at once, "
            + "and what part of their time foes beside the hero wait for their turn"
    )]
    public static int Run(int rooms = 40, int seconds = 30, int seed = 1, bool show = false)
    {
        bool isFair = true;
        foreach (string way in new[] { Flees, Fights, Strikes })
        {
            var crowds = new Crowds(way, seconds, show && way != Strikes);
            // Each way gets the same seeds, 1000 to 1039 by default, so that the three are
            // compared in equally furnished rooms.
            for (int room = 0; room < rooms; room++)
                crowds.Play(seed * 1000 + room);
            // By default 40 rooms of 30 seconds make 20 minutes, so 6 hits are 0.3 a minute, which
            // is just allowed.
            double hits = crowds._by.Values.Sum() * 60.0 / (rooms * seconds);
            // Only fleeing decides the result; the other ways are merely reported. Of 100 flights,
            // 5 may be breathless.
            if (way == Flees)
                isFair = hits <= MostHitsAMinute && crowds._breathless <= crowds._flights * MostBreathless;
            Trials.Tell(
                new
                {
                    way,
                    hitsAMinute = Math.Round(hits, 2),
                    flights = crowds._flights,
                    breathless = crowds._breathless,
                    waiting = $"{crowds._waited / Math.Max(1, crowds._beside):P0}",
                    by = crowds._by,
                }
            );
        }
        return isFair ? 0 : 1;
    }

    void Play(int seed)
    {
        using GameDriver driver = GameDriver.Start("ground", seed).LayFloor(Columns, Rows);
        RoomController room = driver.EnterRoom();
        Player hero = Fill(driver, room, new Random(seed));
        var watch = new WarningWatch(driver, hero);
        var log = new BlowLog(driver, watch, hero);
        var story = new CrowdStory(driver, Columns, Rows);
        var hand = new Duelist(driver, watch, isCareful: way != Strikes)
        {
            Strikes = way != Flees,
            Rhythm = new Random(seed),
        };
        Clock clock = driver.Game.Clock;
        Grid cell = hero.ThisGrid;
        bool wasRed = false;
        // Red that comes before the first flight can't count as breathless.
        double fled = double.NegativeInfinity;
        int told = 0;
        for (double end = clock.Time + seconds; clock.Time < end; )
        {
            driver.Step();
            watch.Step();
            log.Step();
            // The hand acts last, after watch and log have taken in this step, and its keys work
            // on the next one.
            hand.Step();
            // Hits are counted from the log, so the hero can be healed at once and lasts the whole
            // time.
            hero.HealthSystem.RestoreFullHealth();
            bool isRed = Red.LiesOn(hero.ThisGrid);
            // A flight is a move from a red cell to a clear one; red that fades under a hero who
            // stands still is none. After a flight at 10.0, red that reaches him at 10.3 counts as
            // breathless, at 10.6 it doesn't.
            if (hero.ThisGrid != cell && wasRed && !isRed)
            {
                _flights++;
                fled = clock.Time;
            }
            else if (isRed && !wasRed && clock.Time < fled + BreathSeconds)
                _breathless++;
            (cell, wasRed) = (hero.ThisGrid, isRed);
            WatchWaiting(room, cell, clock.Delta);
            if (!isTold)
                continue;
            // The map of this step must be drawn before the story is told, or the hit itself would
            // be missing.
            story.Step();
            BlowLog.Blow[] hits = [.. log.Blows.Where(static blow => blow.HasHit)];
            if (hits.Length > told)
                story.Tell($"Room {seed}: {hits[^1].Attack}, {hits[^1].WarnedSeconds:0.00} s after the first red");
            told = hits.Length;
        }
        foreach (BlowLog.Blow blow in log.Blows.Where(static blow => blow.HasHit))
            _by[blow.Attack] = _by.GetValueOrDefault(blow.Attack) + 1;
    }

    /// <summary>Nobody dies in there, and the hero begins at a wall.</summary>
    static Player Fill(GameDriver driver, RoomController room, Random chance)
    {
        // Column 0 or 7, in any row.
        Player hero = driver.Put<Player>("warrior", chance.Next(2) * (Columns - 1), chance.Next(Rows));
        FoeDuels.Strengthen(hero);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        // A cell beside the hero is passed over but still uses up a try, so there may be fewer
        // barrels than drawn. This keeps the cells next to him free of barrels; foes may still
        // stand there.
        for (int left = chance.Next(MostBarrels + 1); left > 0; left--)
            if (PickFree() is var at && GridRepository.Instance.GetManhattanDistance(at, hero.ThisGrid) > 1)
                driver.Put<GridFeature>("obstacle", at.x, at.y);
        // The upper bound of Next is exclusive, hence the + 1 for three to five foes.
        for (int left = chance.Next(FewestFoes, MostFoes + 1); left > 0; left--)
        {
            Grid at = PickFree();
            Enemy foe = driver.Put<Enemy>(_foes[chance.Next(_foes.Length)], at.x, at.y);
            FoeDuels.Strengthen(foe);
            room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        }
        return hero;

        // Tries cells until one is free. It ends because at most a dozen things are placed before
        // the last pick, on 56 cells.
        Grid PickFree()
        {
            while (true)
                if (driver[chance.Next(Columns), chance.Next(Rows)] is { IsFree: true } cell)
                    return cell;
        }
    }

    /// <summary>
    /// Adds the length of one step for each living foe beside the hero; diagonal neighbours are at
    /// distance 2 and don't count.
    /// </summary>
    void WatchWaiting(RoomController room, Grid cell, double seconds)
    {
        foreach (Enemy foe in room.SpawnedEnemies)
            if (
                foe is { IsDie: false, ThisGrid: { } at, aiMachine.blackBoard: var mind }
                && GridRepository.Instance.GetManhattanDistance(at, cell) == 1
            )
            {
                _beside += seconds;
                // Once it strikes, the blow is no longer a mere possibility.
                if (mind is { isActionInProgress: true, possibleAttack: not null })
                    _waited += seconds;
            }
    }
}
