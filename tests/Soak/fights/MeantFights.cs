using Engine;

/// <summary>
/// Lets a player with ordinary hands fight in rooms of the first stages, and compares what each press was meant for
/// with what the game has made of it.
/// </summary>
sealed class MeantFights(string heroName, bool hasMouse, bool isListed)
{
    const double PictureSeconds = 1 / 60.0,
        LongestRoomSeconds = 90,
        SecondsAfterTheLast = 3;

    /// <summary>So many rooms are played side by side, one after the other until the time is over.</summary>
    const int RoomsAtOnce = 40,
        RoomsAMinute = 3;

    /// <summary>
    /// The most of 100 presses by which the hero may do something else than what they were meant for, and the most hits
    /// of 100 minutes. In twenty minutes the Warrior has 3.1 and 0, and where he steps into any red 35 hits.
    /// </summary>
    const double MostAstray = 4.5,
        MostHits = 15;

    static readonly StageType[] _stages = [StageType.Prison, StageType.Sewer];

    static readonly Outcome[] _faults = [Outcome.Nothing, Outcome.Astray, Outcome.IntoTheAir, Outcome.BlowForStep];

    readonly List<PlayedRoom> _rooms = [];

    /// <param name="minutes">Of play, for each hero.</param>
    /// <param name="seed">The number of the first room. The same number always gives the same fight.</param>
    /// <param name="list">Tells each case in which the game did something else, with drawings.</param>
    [Trial(
        "--meant",
        "lets ordinary hands fight by keys or by mouse, and counts what each press was meant for and what came of it: "
            + "of 100 presses, and the hits of 100 minutes; too many hits or presses that go astray are a fault"
    )]
    public static int Run(
        string[]? heroes = null,
        double minutes = 10,
        int seed = 1,
        bool mouse = false,
        bool list = false
    )
    {
        int wrong = 0;
        foreach (string hero in heroes ?? ["warrior"])
        {
            var fights = new MeantFights(hero, mouse, list);
            fights.Play(minutes * 60, seed);
            wrong += fights.Tell();
        }
        return wrong == 0 ? 0 : 1;
    }

    void Play(double seconds, int first)
    {
        int atOnce = Math.Clamp((int)(seconds / 60 * RoomsAMinute), 1, RoomsAtOnce);
        while (_rooms.Sum(static room => room.Seconds) < seconds && _rooms.All(static room => room.Problem is null))
        {
            var played = new PlayedRoom[atOnce];
            Parallel.For(0, atOnce, at => played[at] = PlayRoom(first + _rooms.Count + at));
            _rooms.AddRange(played);
        }
    }

    /// <summary>Writes the figures, and returns how many rooms or figures have gone wrong.</summary>
    int Tell()
    {
        foreach (string told in _rooms.SelectMany(static room => room.Told))
            Console.WriteLine($"{told}\n");
        foreach (string problem in _rooms.Select(static room => room.Problem).OfType<string>())
            Console.Error.WriteLine(problem);
        double minutes = _rooms.Sum(static room => room.Seconds) / 60;
        (Outcome Outcome, bool WasHit)[] presses = [.. _rooms.SelectMany(static room => room.Presses)];
        double hits = In100Minutes(_rooms.Sum(static room => room.Hits)),
            astray = _faults.Except([Outcome.IntoTheAir]).Sum(Of100Presses);
        Trials.Tell(
            new
            {
                hero = heroName,
                by = hasMouse ? "mouse" : "keys",
                minutes = Math.Round(minutes),
                presses = presses.Length,
                of100Presses = Enum.GetValues<Outcome>().ToDictionary(static outcome => $"{outcome}", Of100Presses),
                in100Minutes = new
                {
                    hits,
                    hitsInTime = HitsAfter(static outcome => outcome is not (Outcome.Astray or Outcome.Misled)),
                    hitsAstray = HitsAfter(static outcome => outcome == Outcome.Astray),
                    hitsMisled = HitsAfter(static outcome => outcome == Outcome.Misled),
                },
                wrong = _rooms.Count(static room => room.Problem is not null),
            }
        );
        int wrong = _rooms.Count(static room => room.Problem is not null);
        if (astray > MostAstray)
            wrong++;
        if (hits > MostHits)
            wrong++;
        return wrong;

        double Of100Presses(Outcome outcome) =>
            Math.Round(100.0 * presses.Count(one => one.Outcome == outcome) / presses.Length, 2);

        double HitsAfter(Predicate<Outcome> isCause) =>
            In100Minutes(presses.Count(one => one.WasHit && isCause(one.Outcome)));

        double In100Minutes(int count) => Math.Round(count / minutes * 100, 1);
    }

    PlayedRoom PlayRoom(int number)
    {
        var played = new PlayedRoom();
        try
        {
            using GameDriver driver = GameDriver.Start("ground", number);
            // Clicks into the room reach the hero through it.
            driver.Open<FixedCanvasManager>();
            RoomController room = Enter(driver, number);
            Player hero = GameManager.Instance.ActivePlayer!; // He has just come in.
            // A blow that he blocks would look like one that he has left.
            hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
            Fight(driver, room, hero, number, played);
        }
        catch (Exception problem)
        {
            played.Problem = $"room {number}: {problem}";
        }
        return played;
    }

    RoomController Enter(GameDriver driver, int number)
    {
        int layouts = driver
            .Find<DataManager>()
            .RoomDB.allRooms.Count(static one => one.roomType is RoomType.CombatNoSecret or RoomType.CombatWithSecret);
        return RoomFights.Enter(driver, number % layouts, isNew: true, heroName, [], save =>
        {
            save.ActiveRun.runId = $"meant {number}";
            save.ActiveRun.runSeed = number;
            save.Progress.currentStage = _stages[number / layouts % _stages.Length];
        });
    }

    void Fight(GameDriver driver, RoomController room, Player hero, int number, PlayedRoom played)
    {
        Clock clock = driver.Game.Clock;
        Grid[] cells = [.. RoomFights.Cells(room)];
        driver.Run(1);
        var pictures = new Queue<SeenRoom>([new(driver, cells)]);
        var deeds = new MeantDeeds(driver, hero, hasMouse, pictures.Peek());
        var hand = new MeantHand(driver, deeds, new Random(number), hasMouse);
        var answers = new Bot(driver, new Random(number)) { TakesCards = false };
        double began = clock.RealTime,
            end = began + LongestRoomSeconds;
        while (clock.RealTime < end)
        {
            driver.StepToPicture(clock.RealTime + PictureSeconds + Clock.Slack);
            if (answers.IsAsked || GameManager.Instance.InGamePlayPauseCheck())
            {
                hand.LetGo();
                if (answers.IsAsked)
                    answers.Step();
                continue;
            }
            var now = new SeenRoom(driver, cells);
            pictures.Enqueue(now);
            while (pictures.Peek().At < now.At - MeantHand.ReactionSeconds)
                pictures.Dequeue();
            deeds.Step(now);
            hand.Step(pictures.Peek(), pictures.First(one => one.At >= now.At - MeantHand.PointingSeconds).View);
            hero.HealthSystem.RestoreFullHealth();
            if (room.IsCleared)
                end = Math.Min(end, clock.RealTime + SecondsAfterTheLast);
        }
        played.Seconds = clock.RealTime - began;
        played.Hits = deeds.Hits;
        foreach (MeantPress press in deeds.Presses)
            if (press.Outcome is { } outcome)
            {
                played.Presses.Add((outcome, press.WasHit));
                if (isListed && (press.WasHit || _faults.Contains(outcome)))
                    played.Told.Add($"room {number}, {press.At - began:0.00} s: {press.Tell()}");
            }
    }

    /// <summary>What is left of a room once it is over.</summary>
    sealed class PlayedRoom
    {
        public List<(Outcome Outcome, bool WasHit)> Presses { get; } = [];
        public List<string> Told { get; } = [];
        public double Seconds { get; set; }
        public int Hits { get; set; }
        public string? Problem { get; set; }
    }
}
