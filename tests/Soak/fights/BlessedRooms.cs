using Engine;

/// <summary>
/// A bot fights in rooms while it keeps winning and losing blessings. The game is closed at some moment, and the next
/// one must remember every counter, fruit and charge. Without his blessings the hero must be as he was before.
/// </summary>
sealed class BlessedRooms(int rooms, int seed)
{
    const double SecondsBetweenGifts = 0.5,
        LongestVisitSeconds = 15;
    const int SecondsToRest = 12;

    readonly Findings _wrong = new();
    readonly List<double> _milliseconds = [];
    int _won,
        _lost,
        _counted;

    [Trial(
        "--blessed-rooms",
        "lets a bot win and lose blessings in rooms, closes each game, and checks what the next one remembers "
            + "and what is left over"
    )]
    public static int Run(int rooms = 3, int seed = 1) => new BlessedRooms(rooms, seed).Try();

    int Try()
    {
        for (int room = seed; room < seed + rooms; room++)
            try
            {
                Play(room);
            }
            catch (Exception problem)
            {
                _wrong.Add($"room {room}: {problem}");
            }
        _milliseconds.Sort();
        var step = Sorted.Summary(_milliseconds);
        return _wrong.Tell(
            new
            {
                rooms,
                seed,
                won = _won,
                lost = _lost,
                counted = _counted,
                stepMilliseconds = step,
            }
        );
    }

    void Play(int room)
    {
        var files = new ForgetfulFiles();
        if (PlayAndSave(room, files) is not { } saved)
            return;
        using GameDriver driver = GameDriver.Start(seed: room + 1, files: files);
        string[] found = [];
        // Looks before the room begins, because some blessings strike at once.
        driver.Find<EventManager>().OnPlayerSpawned += hero => found = Describe(hero);
        RoomFights.Enter(driver, room, isNew: false, []);
        _counted += saved.Count(one => !one.EndsWith(" 0", StringComparison.Ordinal));
        _wrong.Expect(
            found.SequenceEqual(saved),
            $"room {room}: of {saved.Length} blessings {found.Length} came back, "
                + $"{string.Join(", ", saved.Except(found).Take(5))} as "
                + $"{string.Join(", ", found.Except(saved).Take(5))}"
        );
    }

    /// <returns>The blessings that are on the disk; null when the run has ended.</returns>
    string[]? PlayAndSave(int room, ForgetfulFiles files)
    {
        using GameDriver driver = GameDriver.Start(seed: room, files: files);
        RoomFights.Enter(driver, room, isNew: true, []);
        Player hero = GameManager.Instance.ActivePlayer;
        (string Name, float Value)[] before = Traces.Of(hero, countsComponents: false);
        List<PoolKeyHolder> worn = Worn(hero);
        Fight(driver, hero, new Random(room));
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        // The last boss has fallen, which ended the run.
        if (!save.ActiveRun.runInProgress)
            return null;
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
        _wrong.Expect(
            Describe(hero).SequenceEqual(Describe(save.Player1.ownedBlessings)),
            $"room {room}: not all was saved"
        );
        driver.FinishSaving();
        // The fight went on until the save was on the disk, so this is read again.
        string[] saved = Describe(save.Player1.ownedBlessings);
        // What follows must not be saved.
        save.SetAutoCommitSuppressed(true);
        LookWhatIsLeft(driver, hero, room, before, worn);
        return saved;
    }

    /// <summary>
    /// Takes all blessings away, and looks for anything that they have left on the hero or in the room.
    /// </summary>
    void LookWhatIsLeft(
        GameDriver driver,
        Player hero,
        int room,
        (string Name, float Value)[] before,
        List<PoolKeyHolder> worn
    )
    {
        hero.currentPlayerBlesses.ClearAllArtifacts(clearDictionary: true);
        GameManager.Instance.CurrentRoom?.KillAllEnemies();
        for (int second = 0; second < SecondsToRest; second++)
        {
            // Nobody answers when a full gauge asks for a card, and no time passes meanwhile.
            UIManager.Instance.CloseAllPopups();
            driver.Run(1);
        }
        // Poison of foes and the slow time of a boss don't come from blessings.
        hero.ConditionHandler.ReleaseAllConditions();
        var slow = new List<TimeSlowFieldZone>();
        driver.Game.Tree.Root.GetAllInChildren(slow);
        foreach (TimeSlowFieldZone field in slow)
            Pool.Return(field.Object);
        foreach (((string name, float value), (_, float now)) in before.Zip(Traces.Of(hero, countsComponents: false)))
            _wrong.Expect(MathF.Abs(value - now) <= 0.001f, $"room {room}: {name} was {value} and is {now}");
        var items = new List<ItemEntity>();
        driver.Game.Tree.Root.GetAllInChildren(items);
        if (
            items.Find(item => item is { IsActive: true, thisItemData: MercifulFruitItem or SlimeKingSlimeItem }) is
            { } left
        )
            _wrong.Add($"room {room}: {left.thisItemData} still lies there");
        if (Worn(hero).Except(worn).FirstOrDefault() is { } crown)
            _wrong.Add($"room {room}: the hero still wears {crown.Object.Name}");
    }

    void Fight(GameDriver driver, Player hero, Random chance)
    {
        Bless[] known = [.. driver.Content.All<Bless>()];
        PlayerBlesses owned = hero.currentPlayerBlesses;
        foreach (Bless record in known)
            Win(owned, record, chance);
        var bot = new Bot(driver, chance) { TakesCards = false };
        double next = 0;
        for (
            double end = driver.Game.Clock.RealTime + chance.NextDouble() * LongestVisitSeconds;
            driver.Game.Clock.RealTime < end;
            bot.Step()
        )
        {
            _milliseconds.Add(StepWork.Measure(driver).Milliseconds);
            if (driver.Game.Clock.RealTime < next)
                continue;
            next = driver.Game.Clock.RealTime + SecondsBetweenGifts;
            hero.HealthSystem.TakeDamage(new() { DamageAmount = chance.Next(1, 20) });
            if (owned.MyArtifacts.Count > 0 && chance.Next(2) == 0)
            {
                owned.RemoveBlessing(owned.MyArtifacts.Keys.ElementAt(chance.Next(owned.MyArtifacts.Count)));
                _lost++;
            }
            else
                Win(owned, known[chance.Next(known.Length)], chance);
        }
    }

    void Win(PlayerBlesses owned, Bless record, Random chance)
    {
        WonBlessing.Give(owned, record, chance);
        _won++;
    }

    /// <summary>What blessings have put on the hero: crowns, lights and the like.</summary>
    static List<PoolKeyHolder> Worn(Player hero)
    {
        var worn = new List<PoolKeyHolder>();
        hero.Object.GetAllInChildren(worn);
        return worn;
    }

    static string[] Describe(Player hero) =>
        Describe(hero.currentPlayerBlesses.MyArtifacts.Values.Select(BlessSaveDataUtility.FromInstance));

    /// <summary>
    /// All blessings with their states, except for two kinds: shards circle a hero only while he holds his skill, and
    /// ego swords all return when a room begins.
    /// </summary>
    static string[] Describe(IEnumerable<BlessSaveData> blessings) =>
        [
            .. blessings
                .Where(one => (ItemIDType)one.itemId is not (ItemIDType.BoundaryFragment or ItemIDType.EgoSword))
                .Select(one => FormattableString.Invariant($"{one.itemId} {one.instanceId} {one.customStateValue}"))
                .Order(StringComparer.Ordinal),
        ];
}
