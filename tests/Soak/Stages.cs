/*
 * Walks a bot through randomly chosen campaign stages in one running game and measures its steps.
 * For each stage Walk begins a route in a transition, then calls Cross for room after room until
 * the game reports the stage as cleared. Cross gives StepUntil a condition that also does the
 * bot's work; StepUntil steps the game, sorts the time of each step into one of three spreads, and
 * throws when a room takes too long. Walk counts that as wrong and goes on with the next stage in
 * the same game. Routes also serves StageTries.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// A bot walks through whole stages in one game: it fights a little in each room, then all foes and the walls before a
/// golden elevator fall, and it goes there, or else to the exit. What takes long behind a cover is no wait for a
/// player.
/// </summary>
static class Stages
{
    /// <summary>
    /// Both are measured on the game's real-time clock. The first limits each wait of StepUntil,
    /// the second is the upper end of a random time before the foes of a room fall.
    /// </summary>
    const double LongestRoomSeconds = 90,
        LongestFightSeconds = 3;
    /// <summary>
    /// Uncovered steps of the first two stages go to the spread for compiling. So at least three
    /// stages are needed before the figures for open steps have anything in them.
    /// </summary>
    const int StagesToWarmUp = 2;

    /// <param name="withCompanions">All blessings that stay with the hero go along.</param>
    [Trial("--stages", "lets a bot walk through stages from the first floor to the boss, and measures what each costs")]
    public static int Walk(int stages = 1, int seed = 1) => Walk(stages, seed, withCompanions: false);

    [Trial(
        "--companions",
        "walks through stages with all blessings that stay with the hero, wins and loses them, dies and rises"
    )]
    public static int WalkWithCompanions(int stages = 1, int seed = 1) => Walk(stages, seed, withCompanions: true);

    static int Walk(int stages, int seed, bool withCompanions)
    {
        var chance = new Random(seed);
        var (open, covered, build, compiling) = (new Spread(), new Spread(), new Spread(), new Spread());
        var megabytes = new List<double>();
        int floors = 0,
            sideRooms = 0,
            wrong = 0;
        GameDriver driver = GameDriver.Start("1.Game", seed: seed);
        GameManager game = driver.Find<GameManager>();
        // This is the driver's own StepUntil, not the local one, so the steps of starting up are
        // in no spread.
        driver.StepUntil(() => game is { CurrentRoom: not null, onTransition: false }, 60);
        Companions? companions = withCompanions ? new(driver, chance) : null;
        bool isCleared = false;
        game.StageCleared += () => isCleared = true;
        CampaignStageRoute[] all = [.. Routes(driver.Find<StageManager>().CampaignCatalog)];
        // Declared outside the loop because the local StepUntil reads it to tell warm-up stages
        // from the others.
        int stage = 0;
        for (; stage < stages; stage++)
        {
            CampaignStageRoute route = all[chance.Next(all.Length)];
            string name = $"stage {stage} ({route.chapterId} {route.difficulty} {route.stageIndex + 1})";
            try
            {
                // Must be reset before the stage begins, or the loop over its rooms would end at
                // once after a stage that was cleared.
                isCleared = false;
                bool hasBegun = false;
                driver
                    .Find<TransitionCanvasManager>()
                    .TransitionOnly(() =>
                    {
                        // Times only the call that begins the stage, not the transition around it.
                        double start = WorkTime.Milliseconds;
                        StageEntry.Begin(route);
                        build.Add(WorkTime.Milliseconds - start);
                        hasBegun = true;
                    });
                StepUntil(() => hasBegun && game.CurrentRoomPhase != GameManager.RoomPhase.None, "begin");
                while (!isCleared)
                {
                    RoomController room = game.CurrentRoom;
                    if ((int)room.roomData.roomType is >= 300 and < 400)
                        sideRooms++;
                    else
                        floors++;
                    Cross(room);
                }
                companions?.Rest();
            }
            catch (Exception problem)
            {
                wrong++;
                Console.Error.WriteLine($"{name}: {problem.Message}");
                // The game is used again, so a failed stage must not leave it in a transition or
                // stopped, or the next one could not get going.
                game.onTransition = game.onGameStop = false;
            }
            // Each error in the log counts as wrong. Warnings are only shown, at most five
            // different ones for a stage. Both lists are emptied afterwards, so that no stage
            // answers for an earlier one.
            wrong += driver.Log.Errors.Count;
            foreach (string error in driver.Log.Errors)
                Console.Error.WriteLine($"{name}: {error}");
            foreach (string warning in driver.Log.Warnings.Distinct().Take(5))
                Console.Error.WriteLine($"{name}: {warning}");
            driver.Log.Errors.Clear();
            driver.Log.Warnings.Clear();
            // Collects first, so that the number tells what is still held and not what is waiting
            // to be collected.
            megabytes.Add(Math.Round(GC.GetTotalMemory(forceFullCollection: true) / 1e6, 1));
        }
        driver.Dispose();
        wrong += companions?.Wrong.Count ?? 0;
        foreach (string problem in companions?.Wrong.Take(50) ?? [])
            Console.Error.WriteLine(problem);
        companions?.Report();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    stages,
                    seed,
                    floors,
                    sideRooms,
                    wrong,
                    tenFloorsMilliseconds = new { median = build.At(0.5), most = build.Most },
                    stepMilliseconds = new
                    {
                        median = open.At(0.5),
                        of99In100 = open.At(0.99),
                        most = open.Most,
                        over16 = open.Over(16),
                        underCover = covered.Most,
                    },
                    compilingMilliseconds = new { most = compiling.Most, over16 = compiling.Over(16) },
                    megabytes = megabytes.Where((_, at) => at % 10 == 2),
                }
            )
        );
        return wrong == 0 ? 0 : 1;

        void Cross(RoomController room)
        {
            var bot = new Bot(driver, chance);
            double start = driver.Game.Clock.RealTime,
                fight = start + chance.NextDouble() * LongestFightSeconds;
            // StepUntil asks this before each step, so it is both the bot's turn and the test for
            // the end. Calling it more than once a step would move the bot more than once.
            StepUntil(
                () =>
                {
                    // Set anew before each step, so that it also holds for a hero who has taken
                    // the place of another within the room.
                    if (game.ActivePlayer is { } hero && hero.HealthSystem is { } health)
                        health.SetCheatImmortal(true);
                    LeaveBoard();
                    companions?.Step();
                    if (driver.Game.Clock.RealTime > fight && !room.IsCleared)
                        room.KillAllEnemies();
                    // Comes before Exit is asked: Exit leaves out elevators in closed zones, so an
                    // elevator can become the goal only when its walls are down.
                    if (room.IsCleared)
                        BreakIn(room);
                    if (bot.IsAsked || !game.InGamePlayPauseCheck())
                    {
                        bot.Goal = Exit(room);
                        bot.Step();
                    }
                    // A new room alone does not end the wait; it must also have reached a phase. A
                    // cleared stage ends it in any case, as no new room need follow.
                    return isCleared || game.CurrentRoom != room && game.CurrentRoomPhase != GameManager.RoomPhase.None;
                },
                $"{room.roomData?.PrefabName} on floor {room.roomData?.floor}"
            );
        }

        void StepUntil(Func<bool> happened, string where)
        {
            for (double latest = driver.Game.Clock.RealTime + LongestRoomSeconds; !happened(); )
            {
                if (driver.Game.Clock.RealTime > latest)
                {
                    IEnumerable<string> ways = game.CurrentRoom?.portals.Select(way =>
                        $"{way.Type}{way.ThisGrid} {way.IsOpen}"
                    ) ?? [];
                    throw new TimeoutException(
                        $"the hero got no further: {where}, hero on {game.ActivePlayer?.ThisGrid}, "
                            + $"cleared={game.CurrentRoom?.IsCleared}, state={game.ActivePlayer?.CurrentState}, "
                            + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}, "
                            + $"transition={game.onTransition}, stopped={game.onGameStop}, "
                            + $"phase={game.CurrentRoomPhase}, ways={string.Join(" ", ways)}"
                    );
                }
                // Read before the step, since the step itself may raise or lift the cover.
                bool isCovered = driver.Find<TransitionCanvasManager>().IsCovered;
                double start = WorkTime.Milliseconds;
                int collections = GC.CollectionCount(0);
                driver.Step();
                double worked = WorkTime.Milliseconds - start;
                (
                    isCovered ? covered
                    : stage < StagesToWarmUp ? compiling
                    : open
                ).Add(worked);
                // A slow step is only reported, with the number of collections during it to show
                // whether they may be the cause. It does not count as wrong.
                if (!isCovered && worked > 16)
                    Console.Error.WriteLine(
                        $"{worked:F0} ms: {where}, cleared={game.CurrentRoom?.IsCleared}, "
                            + $"phase={game.CurrentRoomPhase}, {driver.Game.Clock.Time:F2}, "
                            + $"gc={GC.CollectionCount(0) - collections}"
                    );
            }
        }
    }

    /// <summary>A golden elevator before the way down.</summary>
    public static Grid? Exit(RoomController room) =>
        room
            .portals.Where(way =>
                way is { IsAlive: true, IsOpen: true, ThisGrid: not null } && !room.IsClosedSecretZone(way.ThisGrid)
            )
            .MaxBy(way => way.Type == PortalType.ToSpecificFloor)
            ?.ThisGrid;

    /// <summary>
    /// Altars and people give blessings, and some cards ask where they shall lie. The bot has no board in mind.
    /// </summary>
    static void LeaveBoard()
    {
        switch (UIManager.Instance.CurrentOpenPopup)
        {
            case BlessBingoPopup:
                PopupCanvasManager.Instance.blessBingoPopupController.Close();
                break;
            case BlessRearrangePopup { IsOpen: true } board:
                board.GoBack();
                break;
        }
    }

    /// <summary>
    /// Breaks walls in a square of 5 by 5 cells around each elevator that is still closed in: for
    /// one at (10, 4), x from 8 to 12 and y from 2 to 6. Cells beyond the map give null and are
    /// passed over, and whatever is not a wall stays. Once the zone is open it does nothing, so it
    /// can be called at each step.
    /// </summary>
    public static void BreakIn(RoomController room)
    {
        const int Thickness = 2;
        foreach (Portal way in room.portals)
            if (
                way is { IsAlive: true, Type: PortalType.ToSpecificFloor, ThisGrid: { } cell }
                && room.IsClosedSecretZone(cell)
            )
                for (int x = -Thickness; x <= Thickness; x++)
                for (int y = -Thickness; y <= Thickness; y++)
                    if (GridRepository.Instance.GetGridAt(cell.x + x, cell.y + y)?.GridEntity is Wall wall)
                        wall.BreakObstacle();
    }

    /// <summary>
    /// Chapters come first, then difficulties, then stages, without those that have no content.
    /// Walk picks by position in this order, so another order gives other stages for the same seed.
    /// </summary>
    public static IEnumerable<CampaignStageRoute> Routes(CampaignCatalogData catalog) =>
        from chapter in catalog.chapters
        from difficulty in Enum.GetValues<CampaignDifficulty>()
        from index in Enumerable.Range(0, chapter.GetStageCount(difficulty))
        where chapter.HasStageContent(difficulty, index)
        select new CampaignStageRoute
        {
            chapterId = chapter.chapterId,
            difficulty = difficulty,
            stageIndex = index,
        };
}
