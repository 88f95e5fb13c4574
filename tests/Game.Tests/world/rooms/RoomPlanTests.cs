using Engine;
using Xunit;

public sealed class RoomPlanTests
{
    [Theory]
    [InlineData("..&#10;h.", "")]
    [InlineData("&#10;  ..&#10;  h.&#10;", "")]
    [InlineData("..&#10;.", "all rows must be as long as the first one, but \".\" isn't")]
    [InlineData("x.&#10;..", "the legend lacks 'x'")]
    [InlineData(" ", "a room has from 1 to 80 rows and columns")]
    public void A_wrong_picture_is_told(string floor, string mistake)
    {
        using var folder = new PlantedContent(typeof(RoomPlan).Assembly);
        Content content = folder.With("ground.xml", "<Object/>").With("hero.xml", "<Object/>")
            .With("rooms/legends/small.json", """{ "tiles": { ".": ["ground"], "h": ["ground", "hero"] } }""")
            .With("rooms/hall.xml", $"<Object><RoomPlan legend=\"small\" floor=\"{floor}\"/></Object>").Read(new TemplateFormat());
        Assert.Equal(mistake, string.Join("", content.Mistakes.Select(one => one.Text)));
        if (mistake.Length > 0) return;
        RoomPlan plan = content.Get<Template>("hall").Get<RoomPlan>()!; // Written above.
        Assert.Equal((2, 2, "ground hero", "ground"), (plan.Columns, plan.Rows, string.Join(' ', plan.TilesAt(0, 0)), string.Join(' ', plan.TilesAt(0, 1))));
    }

    [Fact]
    public void In_every_room_the_hero_can_walk_to_whatever_stands_there()
    {
        using GameDriver driver = GameDriver.Start();
        StageManager stages = driver.Manager<StageManager>();
        RoomPrefabEntry[] rooms = driver.Manager<DataManager>().RoomDB!.allRooms;
        Assert.All([RoomType.CombatNoSecret, RoomType.Boss, RoomType.Lobby, RoomType.KarmaShop], type => Assert.Contains(rooms, room => room.roomType == type && room.stageCode == 0));
        RoomDatabase waves = RoomsOf(StageType.TrialOfBlasphemer), raid = RoomsOf(StageType.BorderBlockade);
        Assert.All(driver.Content.All<WaveModeChapterDefinition>().SelectMany(chapter => chapter.stages), level => Assert.DoesNotContain(null,
            new[] { level.ResolveWaveRoomEntry(waves, 0), level.ResolveWaveRoomEntry(waves, 1), level.ResolveBossRoomEntry(waves) }));
        Assert.All(driver.Content.All<BorderBlockadeSeasonConfig>(), season => Assert.Equal(RoomType.BorderBlockade, season.ResolveRoomEntry(raid).roomType));
        Assert.All(rooms, room => Assert.Same(room, DataManager.Instance?.RoomDB?.GetEntryByPrefabName(room.prefabName)));
        foreach (RoomPrefabEntry room in driver.Content.All<RoomDatabase>().SelectMany(database => database.allRooms))
        {
            Assert.NotNull(room.prefab!.Get<RoomController>());
            RoomPlan plan = room.prefab.Get<RoomPlan>()!; // Without one it would be empty.
            Vector2Int[] cells = [.. Enumerable.Range(0, plan.Columns * plan.Rows).Select(i => new Vector2Int(i % plan.Columns, i / plan.Columns))];
            HashSet<Vector2Int> reached = [Assert.Single(cells, cell => Has<PlayerSpawner>(plan, cell))];
            for (List<Vector2Int> next = [.. reached]; next.Count > 0;)
                next = [.. next.Where(cell => !IsTaken(plan, cell)).SelectMany(cell => new Vector2Int[] { new(cell.x + 1, cell.y), new(cell.x - 1, cell.y), new(cell.x, cell.y + 1), new(cell.x, cell.y - 1) }).Where(reached.Add)];
            Assert.All(cells.Where(cell => Has<EnemySpawner>(plan, cell) || Has<EnemyBossSpawner>(plan, cell) || Has<ChapterGridFeatureSpawner>(plan, cell)), cell => Assert.Contains(cell, reached));
            Assert.All(reached, cell => Assert.True(cell.x >= 0 && cell.y >= 0 && cell.x < plan.Columns && cell.y < plan.Rows, $"{room.prefabName} is open at {cell}"));
        }

        RoomDatabase RoomsOf(StageType stage) => stages.TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map) ? map.roomDatabase! : throw new KeyNotFoundException($"{stage}"); // Checked when it was read.
    }

    static bool Has<T>(RoomPlan plan, Vector2Int cell) where T : Component => plan.TilesAt(cell.x, cell.y).Any(tile => tile.Get<T>() is not null);

    /// <summary>By a piece of the room or by a thing.</summary>
    static bool IsTaken(RoomPlan plan, Vector2Int cell) => cell.x < 0 || cell.y < 0 || cell.x >= plan.Columns || cell.y >= plan.Rows || Has<ChapterGridFeatureSpawner>(plan, cell)
        || !plan.TilesAt(cell.x, cell.y).Any(tile => tile.Get<ChapterTileSpawner>() is { objectType: ThemedObjectType.Floor })
        || plan.TilesAt(cell.x, cell.y).Any(tile => tile.Get<ChapterTileSpawner>() is { objectType: not ThemedObjectType.Floor });
}
