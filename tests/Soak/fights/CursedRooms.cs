/// <summary>
/// A bot clears rooms while several curses weigh on the hero. None may make a room impossible or a step slow.
/// </summary>
sealed class CursedRooms(int rooms, int seed)
{
    /// <summary>
    /// MostCurses is inclusive: Play draws with Next(1, 6), which gives 1 to 5. A measured step
    /// above PictureMilliseconds counts as long in the result, but doesn't make the trial fail.
    /// </summary>
    const int MostCurses = 5,
        RoomsToWarmUp = 20,
        PictureMilliseconds = 16,
        CalmSteps = 240;
    /// <summary>
    /// LongestSeconds is held against the game's own clock, not against the time that the test
    /// takes.
    /// </summary>
    const float LongestSeconds = 240,
        SecondsToCalm = 4;

    /// <summary>
    /// Play appends to both lists over all rooms. They stay unsorted until Try sorts them for its
    /// summary.
    /// </summary>
    List<double> _milliseconds = [],
        _calmBytes = [];
    int _saved;

    [Trial("--cursed-rooms", "lets a bot clear rooms, each under some curses, and measures steps")]
    public static int Run(int rooms = 3, int seed = 1) => new CursedRooms(rooms, seed).Try();

    int Try()
    {
        var wrong = new Findings();
        // Everything is slow the first time, because it is compiled then. So some rooms are played that don't count.
        for (int room = 0; room < RoomsToWarmUp; room++)
            Clear(seed + rooms + room);
        // Only the measurements start afresh. Problems found during the warm-up stay in the
        // findings and are still told.
        _milliseconds = [];
        _calmBytes = [];
        _saved = 0;
        for (int room = seed; room < seed + rooms; room++)
            Clear(room);
        _milliseconds.Sort();
        _calmBytes.Sort();
        return wrong.Tell(
            new
            {
                rooms,
                seed,
                steps = _milliseconds.Count,
                stepMilliseconds = Sorted.Summary(_milliseconds),
                longSteps = _milliseconds.Count(one => one > PictureMilliseconds),
                deadlyHits = _saved,
                calmStepBytes = new { median = Sorted.At(_calmBytes, 0.5), of95In100 = Sorted.At(_calmBytes, 0.95) },
            }
        );

        // A returned problem and an exception both become a finding, so one broken room doesn't
        // keep the others from being played.
        void Clear(int room)
        {
            try
            {
                if (Play(room) is { } problem)
                    wrong.Add($"room {room}: {problem}");
            }
            catch (Exception problem)
            {
                wrong.Add($"room {room}: {problem}");
            }
        }
    }

    /// <returns>What is wrong, or null.</returns>
    string? Play(int number)
    {
        // One number seeds the game, the choice of curses and the bot, so a reported room can be
        // played again by its number.
        var chance = new Random(number);
        using GameDriver driver = GameDriver.Start(seed: number);
        KarmaNegativeEffect[] all = [.. driver.Content.All<KarmaNegativeEffect>()];
        chance.Shuffle(all);
        KarmaNegativeEffect[] curses = all[..chance.Next(1, MostCurses + 1)];
        RoomController room = Enter(driver, number, curses);
        var bot = new Bot(driver, chance) { TakesCards = false };
        // The curses came in through the save, so this shows whether each of them has taken hold
        // before anything is measured.
        if (KarmaManager.Instance.Cards.Curses.Count != curses.Length)
            return "not all curses struck";
        if (
            curses.Any(curse => curse.ForcesElites)
            && room.SpawnedEnemies.FirstOrDefault(foe => foe is not EnemyBoss && !foe.IsElite) is { } plain
        )
            return $"{plain} is no elite";
        string named = string.Join(", ", curses.Select(curse => curse.Name));
        // The bot acts after the measurement, so its own thinking isn't counted as time of the
        // step.
        for (; !room.IsCleared; bot.Step())
        {
            if (driver.Game.Clock.RealTime > LongestSeconds)
                return $"{room} can't be cleared under {named}: {bot.FoesLeft}";
            _milliseconds.Add(StepWork.Measure(driver).Milliseconds);
        }
        driver.Run(SecondsToCalm);
        for (int step = 0; step < CalmSteps; step++)
        {
            // The counter belongs to this thread, and the game is stepped directly, so what the
            // driver or other threads allocate stays out of the number.
            long before = GC.GetAllocatedBytesForCurrentThread();
            driver.Game.Step();
            _calmBytes.Add(GC.GetAllocatedBytesForCurrentThread() - before);
        }
        string? error = driver.Log.Errors.FirstOrDefault();
        driver.Log.Errors.Clear();
        return error is null ? null : $"{error} under {named}";
    }

    /// <summary>
    /// Enters a room in a run that already has these curses, so that its foes are elites from the start.
    /// </summary>
    RoomController Enter(GameDriver driver, int number, KarmaNegativeEffect[] curses)
    {
        RoomController room = RoomFights.Enter(driver, number, isNew: true, [], save =>
            save.Runtime.acquiredKarmaCards = [
                .. curses.Select(curse => new KarmaCardSaveData
                {
                    negativeId = curse.EffectId,
                    grade = curse.Grade,
                    negativeDurationFloors = 3,
                }),
            ]
        );
        // The hero feels every hit, but none may end the trial.
        HealthSystem health = GameManager.Instance.ActivePlayer.HealthSystem;
        health.SetCheatImmortal(false);
        // Full health is put back within the handler itself. The count is told as deadlyHits.
        health.OnFatalDamage += _ =>
        {
            health.SetCurrentHealth(health.MaxHp, 0);
            _saved++;
            return true;
        };
        return room;
    }
}
