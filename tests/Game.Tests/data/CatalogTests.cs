/*
 * Tests how content files are read and how the databases choose among their records. Where files
 * matter, a test plants them in a folder with With, and Read turns them into content together with
 * a list of mistakes. The other tests build databases straight from records made by Thing, Foe and
 * Hero, often with two records of one number, to pin down which of them is found. Game and folder
 * are new for each test, as xUnit makes a new instance of the class for each one.
 */
using Engine;
using Xunit;

public sealed class CatalogTests : IDisposable
{
    /// <summary>
    /// Shared by the records below. No test here reads it, so records with the same text are told
    /// apart by reference.
    /// </summary>
    static readonly TextRecord _text = new() { ko = "", en = "" };

    /// <summary>
    /// Made before the folder and disposed after it.
    /// </summary>
    readonly Game _game = new(log: new TestLog());
    readonly PlantedContent _folder = new(typeof(Item).Assembly);

    public void Dispose()
    {
        _folder.Dispose();
        _game.Dispose();
    }

    [Fact]
    public void Ten_wrong_records_in_ten_files_are_listed_at_once()
    {
        (string File, string Text, int Line, string Says)[] wrong =
        [
            (
                "effects/catalog/a.json",
                """{ "x": { "category": "Player", "effectID": 1, "effectPrefab": "nowhere" } }""",
                1,
                "there is no Template \"nowhere\""
            ),
            (
                "enemies/a.xml",
                """
                <Object>
                <Enemy><data maxHp="many"/></Enemy></Object>
                """,
                2,
                "maxHp: expected a whole number"
            ),
            (
                "enemies/b.xml",
                """
                <Object>

                <Enemy enemyType="Unicorn"><data/><entry><displayName ko="" en=""/></entry></Enemy></Object>
                """,
                3,
                "a word of EnemyType"
            ),
            (
                "enemies/c.xml",
                """
                <Object><Enemy enemyType="Bat"><data/>
                <entry/></Enemy></Object>
                """,
                2,
                "EnemyData needs displayName"
            ),
            ("heroes/a.json", """{ "playerType": "Mage", "stars": 3 }""", 1, "PlayerData has no field \"stars\""),
            (
                "heroes/stories/a.json",
                """
                { "id": "a",
                  "rarityType": "Shiny" }
                """,
                2,
                "Common, Rare, Epic, Legendary"
            ),
            (
                "items/a.json",
                """
                { "x": {
                  "itemID": 1.5 } }
                """,
                2,
                "itemID: expected a whole number"
            ),
            (
                "loot/a.json",
                """
                { "x": { "id": "Monster_Common", "table": { "dropList": [
                  { "item": "Moon" }] } } }
                """,
                2,
                "there is no Item \"Moon\""
            ),
            ("stages/features/a.json", """{ "type": "Pot" }""", 1, "needs database"),
            ("stages/themes/a.json", """{ "x": { "themeName": "a" } }""", 1, "expected \"kind\""),
        ];
        // Everything is planted before the one Read below, so the mistakes come out of a single
        // pass.
        foreach ((string file, string text, _, _) in wrong)
            _folder.With(file, text);
        IReadOnlyList<ContentMistake> mistakes = _folder
            .Reader(new TemplateFormat())
            .Names<Picture>(_ => null)
            .Read()
            .Mistakes;
        // Says is just a part of the message, so the rest of the wording may change freely.
        Assert.All(wrong, one =>
            Assert.Contains(mistakes, mistake =>
                mistake.File == one.File
                && mistake.Line == one.Line
                && mistake.Text.Contains(one.Says, StringComparison.Ordinal)
            )
        );
        // Counts files and not mistakes, since one wrong record may be reported more than once. As
        // all ten files were found above, an equal count means that no other file was blamed.
        Assert.Equal(wrong.Length, mistakes.Select(mistake => mistake.File).Distinct().Count());
    }

    [Fact]
    public void Two_rooms_of_one_name_are_a_mistake()
    {
        _folder
            .With("t/a.xml", "<Object/>")
            .With("t/b.xml", "<Object/>")
            .With(
                "stages/rooms/rooms.json",
                """
                { "allRooms": [
                  { "prefabName": "hall", "prefab": "a", "roomType": "Lobby" },
                  { "prefabName": "hall", "prefab": "b", "roomType": "Lobby" }
                ] }
                """
            );
        Assert.Equal(
            ["stages/rooms/rooms.json:3: two rooms are called \"hall\""],
            _folder.Read(new TemplateFormat()).Mistakes.Select(mistake => $"{mistake}")
        );
    }

    [Fact]
    public void Of_two_things_with_one_number_the_first_counts_and_0_is_none()
    {
        Item first = Thing(5),
            second = Thing(5);
        Assert.Same(first, new ItemDatabase([first, second], commonItem: null).GetItemByID(5));
        // An item numbered 0 is in the list and still isn't handed out, because 0 means that there
        // is no item.
        Assert.Null(new ItemDatabase([Thing(0)], commonItem: null).GetItemByID(0));
    }

    [Fact]
    public void Of_two_loot_tables_with_one_name_the_first_counts()
    {
        LootTableEntry drop = new() { item = Thing(5) };
        var tables = new LootTableDatabase([
            new() { id = LootTableID.Chest_Special },
            new()
            {
                id = LootTableID.Chest_Special,
                table = new() { dropList = [drop] },
            },
        ]);
        // The first table was made without drops and the second with one, so an empty list shows
        // which was taken. It also shows that a table without drops has an empty list and not
        // null.
        Assert.Empty(tables.GetLootTable(LootTableID.Chest_Special).dropList);
    }

    [Fact]
    public void An_enemy_is_found_before_a_boss_of_its_number()
    {
        EnemyData bat = Foe(EnemyType.Bat),
            boss = Foe(EnemyType.Bat, boss: true);
        // The boss stands first in the list on purpose of the check: if order decided, it would be
        // found instead of the bat.
        Assert.Same(bat, new EnemyDatabase([boss, bat]).GetEnemyByID((int)EnemyType.Bat));
    }

    [Fact]
    public void Of_two_effects_with_one_number_the_first_counts()
    {
        Template body = _folder.With("t/body.xml", "<Object/>").Read(new TemplateFormat()).Get<Template>("body");
        // The spread creates the two effects once, and the database gets these same objects, so
        // they can be compared by reference although all their fields are equal.
        Effect[] both =
        [
            .. Enumerable
                .Range(0, 2)
                .Select(_ => new Effect
                {
                    category = EffectCategory.Player,
                    effectID = 1,
                    effectPrefab = body,
                }),
        ];
        Assert.Same(both[0], new BaseEffectDatabase([.. both]).GetEffectByID(1));
    }

    /// <summary>
    /// The other way round from the items, loot tables and effects above: here a later entry
    /// replaces an earlier one.
    /// </summary>
    [Fact]
    public void Of_two_names_of_an_enemy_the_last_counts()
    {
        EnemyInfoEntry old = new() { enemyType = EnemyType.Bat, displayName = _text },
            renamed = new() { enemyType = EnemyType.Bat, displayName = _text };
        Assert.Same(renamed, new EnemyStringDatabase([old, renamed]).GetEntry(EnemyType.Bat));
    }

    [Fact]
    public void A_stage_has_its_own_enemies_or_those_of_the_prison()
    {
        EnemyData ghoul = Foe(EnemyType.Ghoul, StageTypeWithFlag.Prison),
            mini = Foe(EnemyType.MiniSlime, StageTypeWithFlag.Sewer),
            frog = Foe(EnemyType.Frog, StageTypeWithFlag.Sewer | StageTypeWithFlag.Harbor),
            golem = Foe(EnemyType.AstraGolem, boss: true),
            king = Foe(EnemyType.KingSlime, StageTypeWithFlag.Prison, boss: true);
        var enemies = new EnemyDatabase([ghoul, mini, frog, golem, king]);
        // No foe here is marked for the tutorial or the garden, so both fall back to the ghoul of
        // the prison.
        Assert.Equal([ghoul], enemies.GetSpawnableEnemies(StageType.Tutorial));
        // The mini slime is marked for the sewer too, but this form of the call leaves it out. The
        // form that fills a list, used below, keeps it.
        Assert.Equal([frog], enemies.GetSpawnableEnemies(StageType.Sewer));
        Assert.Equal([ghoul], enemies.GetSpawnableEnemies(StageType.Garden));
        // The golem is a boss and has no stage in its flags, yet it is what Stardust gets. Classic
        // gets nothing, not even the enemies of the prison.
        Assert.Equal([golem], enemies.GetSpawnableEnemies(StageType.Stardust));
        Assert.Empty(enemies.GetSpawnableEnemies(StageType.Classic));
        // The ghoul must be gone after the call: the list is emptied before it is filled, so
        // callers can use one list again and again.
        List<EnemyData> all = [ghoul];
        enemies.GetSpawnableEnemies(StageType.Sewer, all);
        Assert.Equal([mini, frog], all);
        var chance = new FixedChance(0.5);
        // Gate has no boss of its own and borrows the king from the prison, while Classic has none
        // and gives null. There is one candidate at most for each stage, so the drawn number makes
        // no difference.
        Assert.Equal(
            [king, golem, null],
            new[] { StageType.Gate, StageType.Stardust, StageType.Classic }.Select(stage =>
                enemies.GetRandomBossForStage(stage, chance)
            )
        );
    }

    [Theory]
    [InlineData(0.59, null)]
    [InlineData(0.6, "a")]
    [InlineData(0.8, "b")]
    public void A_cell_stays_free_as_often_as_its_weight_says(double number, string? found)
    {
        Content content = _folder.With("t/a.xml", "<Object/>").With("t/b.xml", "<Object/>").Read(new TemplateFormat());
        // A weight of 0 counts as 1, so the weights add up to 3 + 1 + 1 = 5, with the free share
        // first. 0.59 of that is 2.95, still below 3, and the cell stays free; 0.6 gives 3, where
        // "a" begins; 0.8 gives 4, where "b" begins.
        var things = new GridFeatureDatabase { emptyWeight = 3, features = [Thing("a", 0), Thing("b", 1)] };
        Assert.Equal(found, things.PickRandomForStage(StageType.Tutorial, new CountingChance(number))?.Name);
        // The tutorial uses the features of the prison, but the sewer doesn't borrow them, unlike
        // a stage without enemies.
        Assert.Null(things.PickRandomForStage(StageType.Sewer, new FixedChance(number)));
        // Null and not an empty list, so callers have to check for it.
        Assert.Null(things.GetWeightedFeaturesForStage(StageType.Classic));

        FeatureMapping Thing(string name, int weight) =>
            new()
            {
                featurePrefab = content.Get<Template>(name),
                spawnableChapters = StageTypeWithFlag.Prison,
                weight = weight,
            };
    }

    [Fact]
    public void A_kind_of_room_is_dressed_in_its_own_theme_first()
    {
        Content content = _folder.With("t/a.xml", "<Object/>").With("t/b.xml", "<Object/>").Read(new TemplateFormat());
        var themes = new TileThemeDatabase([
            new StageTheme
            {
                themeName = "first",
                stages = StageTypeWithFlag.Prison | StageTypeWithFlag.Sewer,
                prefabSets = [Piece(ThemedObjectType.Floor, "a"), Piece(ThemedObjectType.Pillar, "a")],
            },
            new StageTheme
            {
                themeName = "second",
                stages = StageTypeWithFlag.Sewer,
                prefabSets = [Piece(ThemedObjectType.Floor, "b")],
            },
            new RoomTheme
            {
                themeName = "boss",
                roomType = RoomType.Boss,
                prefabSets = [Piece(ThemedObjectType.Floor, "b")],
            },
        ]);
        // Two themes offer a floor for a combat room in the sewer, and the earlier one wins. The
        // boss room takes the floor of its own theme, but that theme has no pillar, so the pillar
        // comes from the theme of the stage.
        Assert.Equal(
            ["a", "b", "a"],
            [
                NameOf(RoomType.Combat, ThemedObjectType.Floor),
                NameOf(RoomType.Boss, ThemedObjectType.Floor),
                NameOf(RoomType.Boss, ThemedObjectType.Pillar),
            ]
        );
        // Floor is put in beforehand to show that the list is emptied first, as the tutorial does
        // have a floor.
        List<ThemedObjectType> missing = [ThemedObjectType.Floor];
        themes.GetMissingObjectTypes(StageType.Tutorial, RoomType.Combat, missing);
        // The first theme brings Floor and Pillar. Cutting off two values works as long as these
        // have the two lowest numbers in the enum.
        Assert.Equal(Enum.GetValues<ThemedObjectType>()[2..], missing);

        ThemePrefabSet Piece(ThemedObjectType piece, string name) =>
            new() { piece = piece, prefabs = [content.Get<Template>(name)] };

        string? NameOf(RoomType room, ThemedObjectType piece) =>
            themes.GetUniquePrefab(StageTypeWithFlag.Sewer, room, piece)?.Name;
    }

    [Fact]
    public void Heroes_with_more_stars_cost_more()
    {
        var heroes = new PlayerDatabase([Hero(PlayerType.Kaen, 4), Hero(PlayerType.Mage, 3)], new());
        // Levels 4 and 5 cost the same, and -1 is priced like them and not like level 0, so a
        // wrong level never comes out cheap.
        Assert.Equal(
            [20, 30, 50, 50, 100, 100, 100],
            new[] { 0, 1, 2, 3, 4, 5, -1 }.Select(level => heroes.GetBreakthroughCost(PlayerType.Kaen, level))
        );
        // The same step costs a hero of four stars 20, as shown above.
        Assert.Equal(10, heroes.GetBreakthroughCost(PlayerType.Mage, 0));
        Assert.Equal(50, heroes.GetUnlockFragmentCost(PlayerType.Kaen));
        Assert.Equal(10, heroes.GetUnlockFragmentCost(PlayerType.Mage));
        // A hero without a record counts as one of three stars.
        Assert.Equal(3, heroes.GetStarGrade(PlayerType.Niv));
        Assert.Equal(10, heroes.GetUnlockFragmentCost(PlayerType.Niv));
    }

    [Fact]
    public void A_skin_falls_back_to_the_look_of_its_hero()
    {
        Content content = _folder
            .With("t/mage.xml", "<Object/>")
            .With("t/mage-snow.xml", "<Object/>")
            .Read(new TemplateFormat());
        PlayerData hero = Hero(PlayerType.Mage, 3, content.Get<Template>("mage"));
        // The first skin has a look but a price below zero; the second is left blank, so it has no
        // look of its own.
        hero.skins.AddRange([
            new()
            {
                prefab = content.Get<Template>("mage-snow"),
                unlockPrice = -5,
                purchaseDisabled = true,
            },
            new(),
        ]);
        // The hero's own look and two skins make three, so skin 1 is the first in the list.
        Assert.Equal(3, hero.GetSkinCount());
        // Asks for skins -1 to 3. Skin 1 alone has a template; 0 is the hero itself, 2 has none,
        // and -1 and 3 lie outside the list, so these four give the look of the hero.
        Assert.Equal(
            ["mage", "mage", "mage-snow", "mage", "mage"],
            Enumerable.Range(-1, 5).Select(skin => hero.GetSkinPrefab(skin).Name)
        );
        // The price of -5 is raised to 0. Skin 3 doesn't exist, and such a number counts as not
        // disabled instead of failing.
        Assert.Equal(
            (0, true, false),
            (hero.GetSkinUnlockPrice(1), hero.IsSkinPurchaseDisabled(1), hero.IsSkinPurchaseDisabled(3))
        );
    }

    /// <summary>
    /// Two things with the same number differ in nothing but their reference, which is what the
    /// tests with Assert.Same rely on.
    /// </summary>
    static Item Thing(int id) =>
        new()
        {
            itemID = id,
            itemCategory = ItemCategory.Material,
            localizedName = _text,
            itemIcon = null,
        };

    /// <summary>
    /// What makes a boss is having bossBattleSettings, whatever its type. Without stages given, the
    /// flags are None and no stage counts the foe as its own.
    /// </summary>
    static EnemyData Foe(EnemyType type, StageTypeWithFlag stages = StageTypeWithFlag.None, bool boss = false) =>
        new()
        {
            displayName = _text,
            enemyType = type,
            prefab = null,
            spawnableChapters = stages,
            bossBattleSettings = boss ? new() : null,
        };

    /// <summary>
    /// The template matters for the test of the skins; the tests of prices leave it null.
    /// </summary>
    static PlayerData Hero(PlayerType type, int stars, Template? prefab = null) =>
        new()
        {
            playerType = type,
            starGrade = stars,
            slotIcon = null,
            prefab = prefab,
        };
}
