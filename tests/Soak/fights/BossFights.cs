using System.Text.Json;

/// <summary>
/// Lets bots fight each boss on the tenth floor of his stage. The hero is as strong there as a newcomer is on the first
/// stage.
/// </summary>
static class BossFights
{
    const int Floor = 9;
    const float LongestSeconds = 240;

    /// <summary>
    /// How much of his attack blessings and cards add to it on each floor, as --whole-runs has shown.
    /// </summary>
    const float GrowthPerFloor = 0.03f;

    /// <param name="only">Only this stage; without it all that have a boss.</param>
    [Trial(
        "--bosses",
        "lets a careful and a careless bot fight each boss, or that of one stage, and measures time, warnings and steps"
    )]
    public static int Run(int times = 1, StageType? only = null)
    {
        var results = new List<object>();
        foreach (StageType stage in only is { } one ? [one] : StagesWithBoss())
        {
            Fight[] careful = [.. Enumerable.Range(1, times).Select(seed => Play(stage, seed, isCareful: true))];
            Fight[] careless = [.. Enumerable.Range(1, times).Select(seed => Play(stage, seed, isCareful: false))];
            results.Add(Sum(stage, careful, careless));
            Console.Error.WriteLine(JsonSerializer.Serialize(results[^1]));
        }
        Trials.Tell(new { times, results });
        return 0;
    }

    /// <summary>The figures of one stage and its boss.</summary>
    static object Sum(StageType stage, Fight[] careful, Fight[] careless)
    {
        Fight[] all = [.. careful, .. careless];
        List<double> seconds = [.. careful.Where(fight => fight.IsWon).Select(fight => fight.Seconds).Order()],
            steps = [.. all.SelectMany(fight => fight.Steps).Order()];
        Fight worst = all.MinBy(fight => fight.LeastWarning);
        return new
        {
            stage = stage.ToString(),
            boss = string.Join(", ", careful.Select(fight => fight.Boss).Distinct()),
            won = careful.Count(fight => fight.IsWon),
            least = Sorted.At(seconds, 0),
            median = Sorted.At(seconds, 0.5),
            most = Sorted.At(seconds, 1),
            left = careful.Average(fight => fight.HealthLeft),
            bossLeft = careful.Average(fight => fight.BossLeft),
            hits = careful
                .SelectMany(fight => fight.Hits)
                .GroupBy(hit => hit.Key)
                .ToDictionary(group => group.Key, group => group.Sum(hit => hit.Value) / (double)careful.Length),
            carelessWon = careless.Count(fight => fight.IsWon),
            carelessSeconds = careless.Average(fight => fight.Seconds),
            carelessBossLeft = careless.Average(fight => fight.BossLeft),
            leastWarning = worst.LeastWarning,
            worst = worst.Worst,
            stepMilliseconds = steps.Average(),
            of99In100 = Sorted.At(steps, 0.99),
            mostMilliseconds = Sorted.At(steps, 1),
        };
    }

    /// <summary>The stages that the scene of the bosses shows.</summary>
    public static StageType[] StagesWithBoss()
    {
        using GameDriver driver = GameDriver.Start("bosses");
        return driver.Find<RoomGallery>().stages;
    }

    static Fight Play(StageType stage, int seed, bool isCareful)
    {
        using GameDriver driver = GameDriver.Start(seed: seed);
        Player hero = Begin(driver, stage, seed);
        RoomController room = driver.Find<GameManager>().CurrentRoom;
        var watch = new WarningWatch(driver, hero);
        var bot = new Duelist(driver, watch, isCareful);
        var steps = new List<double>();
        EnemyBoss fought = room.SpawnedEnemies.OfType<EnemyBoss>().First();
        double start = driver.Game.Clock.RealTime;
        while (!room.IsCleared && !hero.IsDie && driver.Game.Clock.RealTime < start + LongestSeconds)
        {
            steps.Add(StepWork.Measure(driver).Milliseconds);
            watch.Step();
            bot.Step();
        }
        return new(
            Boss: fought.enemyType.ToString(),
            IsWon: room.IsCleared && !hero.IsDie,
            Seconds: driver.Game.Clock.RealTime - start,
            HealthLeft: hero.CurrentHp / (double)hero.HealthSystem.MaxHp,
            LeastWarning: watch.Warned.Count == 0 ? null : watch.Warned.Min(),
            Worst: watch.Worst,
            Steps: steps,
            Hits: watch.Hits,
            BossLeft: fought.HealthSystem.HealthRatio
        );
    }

    /// <summary>Brings a hero to the boss of that stage.</summary>
    /// <param name="boss">Left out, it is one who lives there.</param>
    public static Player Begin(
        GameDriver driver,
        StageType stage,
        int seed,
        EnemyType? boss = null,
        string hero = "warrior"
    )
    {
        RoomController room = Enter(driver, stage, seed, out float power);
        if (boss is { } asked)
            for (int i = 0; i < room.EnemySpawnDatas.Count; i++)
                if (
                    driver.Find<DataManager>().EnemyDB.GetEnemyByID(room.EnemySpawnDatas[i].SpawnID) is
                    { bossBattleSettings: not null }
                )
                    room.EnemySpawnDatas[i] = new((int)asked, room.EnemySpawnDatas[i].SpawnPos, "boss");
        return Welcome(driver, room, hero, power);
    }

    /// <summary>Builds the boss's room, in a run that has just got there.</summary>
    /// <param name="power">How many times stronger the hero must be here than on the first stage.</param>
    static RoomController Enter(GameDriver driver, StageType stage, int seed, out float power)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        save.ActiveRun.runInProgress = true;
        save.ActiveRun.runId = $"boss {seed}";
        save.ActiveRun.runSeed = seed;
        StageManager stages = driver.Find<StageManager>();
        // Some bosses have a mode and rooms of their own.
        RoomPrefabEntry entry = stages.TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map)
            ? map.roomDatabase.allRooms[0]
            : driver.Find<DataManager>().RoomDB.GetRandomRoomEntry(stage, RoomType.Boss);
        List<RoomType> floors = [.. Enumerable.Repeat(RoomType.CombatNoSecret, Floor), entry.roomType];
        save.Progress.currentStage = stage;
        save.Progress.currentStageData = new(1, floors, seed);
        // Foes are stronger on each floor, and modes with a boss of their own have only one.
        save.Progress.currentFloorInStage = map is null ? Floor : 0;
        // The first route of the campaign that leads to that stage.
        CampaignStageRoute? route = map is null
            ? Stages.Routes(stages.CampaignCatalog).FirstOrDefault(route => SettingOf(route).stageType == stage)
            : null;
        save.ActiveRun.campaignRoute = route;
        // The stages recommend a power that grows with the health of their foes.
        power = route is null
            ? PowerOf(driver.Content, stage) / PowerOf(driver.Content, StageType.Prison)
            : SettingOf(route).enemyHpMultiplier;
        driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        stages.LayRun(save.Progress.currentStageData);
        stages.SetCurrentFloor(Floor);
        return RoomController.Build(stages.GetRoom(Floor), entry);

        StageSetting SettingOf(CampaignStageRoute route) =>
            stages.CampaignCatalog.TryResolve(route, out _, out StageSetting? setting)
                ? setting
                : throw new InvalidOperationException($"{route.chapterId} has no stage {route.stageIndex}.");
    }

    /// <summary>Puts a hero into the room who has no blessings or equipment, only their strength.</summary>
    /// <param name="power">How many times his own attack and health he has when he sets out.</param>
    static Player Welcome(GameDriver driver, RoomController room, string name, float power)
    {
        CharacterSpawnData place = room.GetPlayerSpawnData(0);
        Player hero = driver.Put<Player>(name, (int)place.SpawnPos.X, (int)place.SpawnPos.Y);
        Grow(StatType.Attack, power * (1 + GrowthPerFloor * driver.Find<SaveLoadDataManager>().CurrentFloorInStage));
        Grow(StatType.Hp, power);
        hero.AttributeSystem.ForceRecalculate();
        hero.HealthSystem.RestoreFullHealth();
        hero.ResurrectionAvailable = false;
        GameManager game = driver.Find<GameManager>();
        game.EnterRoom(room);
        game.BroadcastRoomStart(room.roomData);
        return hero;

        void Grow(StatType stat, float times) =>
            hero.AttributeSystem.AddModifier(
                stat,
                new(times - 1, ModifierType.Percent, typeof(BossFights), StatModifierLayer.Etc)
            );
    }

    /// <summary>The average health of the foes of that stage.</summary>
    public static float PowerOf(Content content, StageType stage)
    {
        StageTypeWithFlag flag = StageTypeConverter.StageTypeToFlag(stage);
        // Stages of special modes have no foes but their boss.
        if (flag == StageTypeWithFlag.None)
            flag = StageTypeWithFlag.Prison;
        return (float)
            content
                .All<EnemyData>()
                .Where(kind => kind.bossBattleSettings is null && kind.spawnableChapters.HasFlag(flag))
                .Average(kind => kind.prefab.Get<Enemy>().data.maxHp);
    }

    sealed record Fight(
        string Boss,
        bool IsWon,
        double Seconds,
        double HealthLeft,
        double? LeastWarning,
        string Worst,
        List<double> Steps,
        Dictionary<string, int> Hits,
        double BossLeft
    );
}
