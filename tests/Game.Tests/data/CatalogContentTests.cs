/*
 * Starts a game for each test and checks the real content against the code that uses it. Enemies,
 * items and heroes are taken from the pool, set on a grid cell, used and put away again, and since
 * one loop keeps using the same cell, a round must leave nothing behind for the next. The other
 * tests compare the loaded records with the enums and stages that refer to them, and look for
 * numbers given twice.
 */
using System.Numerics;
using Xunit;

/// <summary>Goes through all that the catalogs hold, so whatever is added there is tested too.</summary>
public sealed class CatalogContentTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly DataManager _data;

    public CatalogContentTests() => _data = _driver.Manager<DataManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Every_enemy_comes_from_the_pool_takes_a_hit_and_dies()
    {
        ObjectPoolManager pool = _driver.Manager<ObjectPoolManager>();
        Grid cell = _driver[3, 3];
        foreach (EnemyType type in Enum.GetValues<EnemyType>().Where(static type => type != EnemyType.Total))
        {
            Enemy? enemy = pool.Get<EnemyData>((int)type, Vector2.Zero)?.Get<Enemy>();
            Assert.True(enemy is not null && enemy.Initialize(cell), $"{type}");
            Assert.Equal(type, enemy.enemyType);
            // A block on the first hit would swallow the blow that is measured below, so a hit is
            // spent on it beforehand.
            if (enemy.Object.Get<FirstHitBlock>() is not null)
                enemy.HealthSystem.TakeDamage(Fighters.Hit(5));
            // Without a room the golem has no hands, and they hold up its shield.
            if (enemy is EnemyTheAncientGolem golem)
                _driver.StepUntil(() => !golem.IsShieldOn, maxSeconds: 1);
            enemy.HealthSystem.TakeDamage(Fighters.Blow(5));
            // Both ends are allowed: the enemy has lost at least 1 and has at least 1 left. An
            // enemy with so little health that one blow kills it fails here.
            Assert.InRange(enemy.CurrentHp, 1, enemy.MaxHp - 1);
            _driver.Fell(enemy);
            // After its death the enemy has to become inactive by itself. The wait also keeps it
            // from still standing there when the next type is set on the same cell.
            _driver.StepUntil(() => !enemy.Object.IsActive, maxSeconds: 5);
            _driver.PutAwayEnemies();
            Assert.NotNull(_data.EnemyDB.enemyStringDatabase.GetEntry(type));
        }
    }

    [Fact]
    public void Every_item_can_lie_in_a_room()
    {
        ObjectPoolManager pool = _driver.Manager<ObjectPoolManager>();
        Grid cell = _driver[3, 0];
        foreach (Item item in _data.ItemDB.All)
        {
            ItemEntity? lying = pool.Get<Item>(item.itemID, Vector2.Zero)?.Get<ItemEntity>();
            Assert.True(lying is not null, item.Name);
            // The place is not a whole number, yet 3.2 and 0.4 must lead to cell 3, 0.
            lying.SetItemData(item, null, new(3.2f, 0.4f, 0), "");
            Assert.Equal((item, item.itemIcon, cell), (lying.thisItemData, lying.sprite.picture, lying.ThisGrid));
            pool.Return(lying.Object);
            // Return has to undo both sides of SetItemData: the entity lets go of its item, and
            // the cell of what covers it.
            Assert.Equal((null, false), (lying.thisItemData, cell.HasCovers));
        }
    }

    [Fact]
    public void Blessings_are_drawn_in_the_order_of_their_numbers()
    {
        int[] drawn =
        [
            .. _data.LootDB.GetLootTable(LootTableID.Altar_Blessing_Pool).dropList.Select(entry => entry.item.itemID),
        ];
        // Compared with a sorted copy of itself, so a number may repeat but must not fall.
        Assert.Equal(drawn.Order(), drawn);
        Assert.Contains((int)ItemIDType.Fork, drawn);
        Assert.DoesNotContain((int)ItemIDType.ResonanceStonePower, drawn);
    }

    [Fact]
    public void A_new_account_has_some_blessings_open_and_others_not()
    {
        var server = new ServerAuthorityData();
        // Starts from empty server data, so whatever is found below was put there by this call.
        BlessingUnlocks.AddInitial(server);
        Assert.Contains((int)ItemIDType.Fork, server.unlockedBlessingItemIds);
        Assert.DoesNotContain((int)ItemIDType.Meteor, server.unlockedBlessingItemIds);
    }

    [Fact]
    public void Every_hero_comes_from_the_pool_in_each_skin_takes_a_hit_and_dies()
    {
        ObjectPoolManager pool = _driver.Manager<ObjectPoolManager>();
        Grid cell = _driver[3, 0];
        // Total is 13, so this counts from 0 to 12 and asks for a hero at each number. A gap in
        // the enum would fail here.
        for (PlayerType type = 0; type < PlayerType.Total; type++)
        {
            PlayerData data = _data.PlayerDB.GetPlayerByType(type);
            // The hero's own look counts as skin 0, so more than 1 means that there is at least
            // one skin besides it.
            Assert.True(data.GetSkinCount() > 1, $"{type}");
            for (int skin = 0; skin < data.GetSkinCount(); skin++)
            {
                Player? hero = pool.Get(data.GetSkinPrefab(skin), Vector2.Zero)?.Get<Player>();
                Assert.True(hero is not null && hero.Initialize(cell), $"{type} {skin}");
                int whole = hero.CurrentHp;
                // Now and then a hero parries.
                for (int hits = 0; hits < 10 && hero.CurrentHp == whole; hits++)
                    hero.HealthSystem.TakeDamage(Fighters.Hit(20));
                // The loop stops at the first hit that gets through. This fails if all ten were
                // parried, and also if a single hit of 20 kills the hero.
                Assert.True(hero.CurrentHp > 0 && hero.CurrentHp < whole, $"{type} {skin}");
                hero.ForceKill();
                _driver.StepUntil(() => hero.IsDie, maxSeconds: 3);
                // The next hero is set on the same cell, so this one leaves it before going back
                // to the pool.
                hero.GridClear();
                pool.Return(hero.Object);
            }
        }
    }

    [Fact]
    public void Every_stage_has_enemies_a_boss_a_look_and_things_to_stand_in_the_way()
    {
        // The loop also meets numbers between Prison and Gate that have no bit of their own. Their
        // flag is 0 and that of Camp is 1, so asking for more than Camp skips both.
        for (StageType stage = StageType.Prison; stage <= StageType.Gate; stage++)
        {
            if (StageTypeConverter.StageTypeToFlag(stage) is not (> StageTypeWithFlag.Camp and var flag))
                continue;
            Assert.True(_data.EnemyDB.enemies.Count(enemy => enemy.spawnableChapters.HasFlag(flag)) >= 3, $"{stage}");
            Assert.Contains(_data.EnemyDB.bosses, boss => boss.spawnableChapters.HasFlag(flag));
            List<ThemedObjectType> missing = [];
            _data.TileThemeDB.GetMissingObjectTypes(stage, RoomType.Combat, missing);
            Assert.Empty(missing);
            // Single fails on no look as well as on two, so the lookup below has just one right
            // answer.
            PlaceLook place = Assert.Single(_driver.Content.All<PlaceLook>(), place => place.stage == stage);
            Assert.Same(place, _data.TileThemeDB.GetPlace(stage, RoomType.Combat));
            foreach (GridFeatureType kind in new[] { GridFeatureType.Prop, GridFeatureType.Pot, GridFeatureType.Chest })
                Assert.NotEmpty(_data.GetFeatureDB(kind).GetFeaturesForStage(stage));
        }
    }

    [Fact]
    public void Every_number_is_given_once()
    {
        Content content = _driver.Content;
        // These three kinds draw on one range of itemID, so they are counted together: a blessing
        // with the number of an item would be a mistake too.
        Item[] items = [.. content.All<Item>(), .. content.All<Bless>(), .. EquipmentPieces.All(content)];
        Assert.Equal(items.Length, items.DistinctBy(item => item.itemID).Count());
        Assert.Equal(
            content.All<EnemyData>().Count(),
            content.All<EnemyData>().DistinctBy(enemy => enemy.enemyType).Count()
        );
        // An effect's number has to be unique within its category; two categories may use the same
        // one.
        Assert.Equal(
            content.All<Effect>().Count(),
            content.All<Effect>().DistinctBy(effect => (effect.category, effect.effectID)).Count()
        );
    }

    [Fact]
    public void Whatever_the_code_asks_for_by_its_number_is_there()
    {
        // Numbers up to 2000 are not looked up here. Above that, the record must exist and its
        // Name must be the very word of the enum.
        Assert.All(Enum.GetValues<ItemIDType>().Where(item => (int)item > 2000), item =>
            Assert.Equal($"{item}", _data.ItemDB.GetItemByID((int)item)?.Name)
        );
        Assert.All(Enum.GetValues<PlayerEffectType>().Where(effect => effect != PlayerEffectType.Total), effect =>
            Assert.NotNull(_data.GetEffectDB(EffectCategory.Player).GetEffectByID((int)effect))
        );
        // None stands for no table, and the pool of blessings has its own test above.
        Assert.All(
            Enum.GetValues<LootTableID>()
                .Where(table => table is not (LootTableID.None or LootTableID.Altar_Blessing_Pool)),
            table => Assert.NotEmpty(_data.LootDB.GetLootTable(table).dropList)
        );
        // Stands last so that it covers the lookups above as well as the start of the game.
        Assert.Empty(_driver.Log.Warnings);
    }
}
