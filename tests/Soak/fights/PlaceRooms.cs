/*
 * Collects the combat rooms of one stage and the common ones from a first game, then plays each
 * with both heroes in games of their own. Run writes every result to the error stream as it comes,
 * and at the end tells averages by kind of room and by hero. Fight builds one room on the wanted
 * floor, leaves the clearing to HeroRooms, and turns a logged error or a timeout into the text
 * that keeps a result out of the averages.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// Compares the rooms of one place with those for any place: a bot clears all of them among the foes of that place,
/// with a hero who strikes what is beside him and with one who shoots. Who falls rises at once.
/// </summary>
static class PlaceRooms
{
    static readonly IReadOnlyList<string> _heroes = ["warrior", "archer"];

    /// <param name="floor">Traps and the last foes come with the later floors of a stage.</param>
    [Trial(
        "--place-rooms",
        "lets the Warrior and the Archer clear each room of a place, and the common rooms with the same foes, and "
            + "compares seconds and falls"
    )]
    public static int Run(string place = "Sewer", int floor = 9, int times = 1, int seed = 1)
    {
        // Parsing minds capitals, so "sewer" throws here, before any game is started.
        StageType stage = Enum.Parse<StageType>(place);
        RoomPrefabEntry[] rooms;
        // The array is filled inside the using, so the query is done with the room database before
        // this game is closed.
        using (GameDriver driver = GameDriver.Start())
            rooms =
            [
                .. driver
                    .Find<DataManager>()
                    .RoomDB.allRooms.Where(room =>
                        room.roomType is RoomType.CombatNoSecret or RoomType.CombatWithSecret
                        && (room.stageCode == (int)stage || room.stageCode == 0)
                    ),
            ];
        var fights = new List<Result>();
        foreach (RoomPrefabEntry room in rooms)
        foreach (string hero in _heroes)
            for (int i = 0; i < times; i++)
            {
                // Repeat i has the same seed in each room and for both heroes, so they are
                // compared under like chances: seed 1 with three times gives 1, 2 and 3.
                Result fight = Fight(room.PrefabNameForSave, room.stageCode != 0, hero, stage, floor, seed + i);
                fights.Add(fight);
                Console.Error.WriteLine(JsonSerializer.Serialize(fight));
            }
        Trials.Tell(
            from fight in fights
            where fight.Wrong is null
            group fight by (fight.IsOwn, fight.Hero) into same
            select new
            {
                same.Key.IsOwn,
                same.Key.Hero,
                seconds = Math.Round(same.Average(fight => fight.Seconds), 1),
                falls = Math.Round(same.Average(fight => fight.Falls), 2),
            }
        );
        // A single fight gone wrong is enough for a 1, although the averages leave it out.
        return fights.Exists(fight => fight.Wrong is not null) ? 1 : 0;
    }

    static Result Fight(string layout, bool isOwn, string heroName, StageType stage, int floor, int seed)
    {
        using GameDriver driver = GameDriver.Start(seed: seed);
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        save.Progress.currentStage = stage;
        save.ActiveRun.runId = $"room {seed}";
        GameManager game = driver.Find<GameManager>();
        game.SetState(GameManager.GameState.InRun);
        RoomPrefabEntry entry = driver.Find<DataManager>().RoomDB.GetEntryByPrefabName(layout);
        StageManager stages = driver.Find<StageManager>();
        // Each floor gets the room type of the entry, so that the last one fits it: floor 9 lays
        // nine rooms and takes index 8. The floor must be at least 1.
        stages.LayRun(new StageData(1, [.. Enumerable.Repeat(entry.roomType, floor)], seed));
        RoomController room = RoomController.Build(stages.GetRoom(floor - 1), entry);
        CharacterSpawnData place = room.GetPlayerSpawnData(0);
        Player hero = driver.Put<Player>(heroName, (int)place.SpawnPos.X, (int)place.SpawnPos.Y);
        driver.Find<EventManager>().OnPlayerSpawned?.Invoke(hero);
        game.EnterRoom(room);
        game.BroadcastRoomStart(room.roomData);
        int falls = 0;
        double seconds = 0;
        string? wrong = null;
        try
        {
            // The callback counts falls during the fight, so they outlast a timeout, while the
            // seconds then stay 0.
            seconds = HeroRooms.Clear(driver, room, seed, () => falls++);
            wrong = driver.Log.Errors.FirstOrDefault();
        }
        catch (TimeoutException problem)
        {
            wrong = problem.Message;
        }
        driver.Log.Errors.Clear();
        return new(layout, isOwn, heroName, seconds, falls, wrong);
    }

    sealed record Result(string Room, bool IsOwn, string Hero, double Seconds, int Falls, string? Wrong);
}
