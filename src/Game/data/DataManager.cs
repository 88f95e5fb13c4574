using Engine;

/// <summary>
/// The catalogs of the game: folders of records that were read once and never change.
/// </summary>
public sealed class DataManager : Singleton<DataManager>, IPoolCatalogs, IBlessingCatalog
{
    readonly Dictionary<GridFeatureType, GridFeatureDatabase> _features = [];
    readonly Dictionary<EffectCategory, BaseEffectDatabase> _effects = [];

    public ItemDatabase ItemDB { get; set; } = new([], commonItem: null!); // Without items nothing lies anywhere.
    public EnemyDatabase EnemyDB { get; set; } = new([]);
    public PlayerDatabase PlayerDB { get; set; } = new([], new());
    public ConditionDatabase ConditionDB { get; set; } = new([]);
    public HeroDictionaryDatabase HeroDictionaryDB { get; set; } = new([]);
    public RoomDatabase RoomDB { get; set; } = new();
    public TileThemeDatabase TileThemeDB { get; set; } = new([]);
    public LootTableDatabase LootDB { get; set; } = new([]);

    /// <summary>Null for a kind of which there are no things.</summary>
    public GridFeatureDatabase? GetFeatureDB(GridFeatureType type) => _features.GetValueOrDefault(type);

    /// <summary>Null for a category without effects.</summary>
    public BaseEffectDatabase? GetEffectDB(EffectCategory category) => _effects.GetValueOrDefault(category);

    /// <summary>Builds all catalogs from the content. A second call builds them anew.</summary>
    public void DataCachingStart()
    {
        Content content = Game.Of<Content>();
        _effects.Clear();
        foreach (IGrouping<EffectCategory, Effect> effects in content.All<Effect>().GroupBy(effect => effect.category))
            _effects[effects.Key] = new(effects);
        ItemDB = new(
            [.. content.All<Item>(), .. content.All<Bless>(), .. EquipmentPieces.All(content)],
            content.Get<Template>("common-item")
        );
        // Sorted by kind, so that renaming a file doesn't change which enemies are drawn.
        EnemyDB = new([.. content.All<EnemyData>().OrderBy(enemy => enemy.enemyType)]);
        PlayerDB = new(
            content.All<PlayerData>().OrderBy(hero => hero.playerType),
            content.Get<Economy>(Economy.ResourceName).heroes
        );
        ConditionDB = new(content.All<ConditionDatabase.Entry>());
        HeroDictionaryDB = new(content.All<HeroDictionaryEntry>());
        RoomDB = content.Get<RoomDatabase>("rooms");
        TileThemeDB = new(content.All<ThemeBase>());
        LootDB = new([.. content.All<LootTableMapping>(), BlessingPool(content.All<Bless>())]);
        _features.Clear();
        foreach (FeatureDatabaseMapping features in content.All<FeatureDatabaseMapping>())
            _features.TryAdd(features.type, features.database);
    }

    // What the pool can make.

    IEnumerable<Template> IPoolCatalogs.Items => Templates(ItemDB.All);
    IEnumerable<Template> IPoolCatalogs.Effects => Templates(_effects.Values.SelectMany(effects => effects.effects));
    IEnumerable<Template> IPoolCatalogs.Characters =>
        Templates(PlayerDB.players).Concat(Templates(EnemyDB.enemies)).Concat(Templates(EnemyDB.bosses));

    public T? Find<T>(int id, EffectCategory? category)
        where T : class, IPoolableData
    {
        if (typeof(T) == typeof(Effect))
            return category is { } known ? GetEffectDB(known)?.GetEffectByID(id) as T : null;
        if (typeof(T) == typeof(EnemyData))
            return EnemyDB.GetEnemyByID(id) as T;
        if (typeof(T) == typeof(PlayerData))
            return PlayerDB.GetPlayerByID(id) as T;
        return ItemDB.GetItemByID(id) as T;
    }

    // The blessings that every player has from the beginning.

    IReadOnlyList<int> IBlessingCatalog.InitialItemIds =>
        [
            .. ItemDB
                .GetItemsByCategory(ItemCategory.Blessing)
                .OfType<Bless>()
                .Where(blessing => blessing.unlockTier <= BlessUnlockTier.Tier1)
                .Select(blessing => blessing.itemID),
        ];

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        DataCachingStart();
        Game.Add<IPoolCatalogs>(this);
        Game.Add<IBlessingCatalog>(this);
    }

    protected override void Destroyed()
    {
        Game.Remove<IPoolCatalogs>(this);
        Game.Remove<IBlessingCatalog>(this);
        base.Destroyed();
    }

    static IEnumerable<Template> Templates(IEnumerable<IPoolableData> records) =>
        records.Select(record => record.PoolPrefab).OfType<Template>();

    /// <summary>
    /// The blessings that altars offer. They are sorted by their ids, which never change, because the same random
    /// number must always give the same blessing.
    /// </summary>
    static LootTableMapping BlessingPool(IEnumerable<Bless> blessings) =>
        new()
        {
            id = LootTableID.Altar_Blessing_Pool,
            table = new()
            {
                emptyWeight = 0,
                dropList =
                [
                    .. blessings
                        .Where(blessing => blessing.altarWeight > 0)
                        .OrderBy(blessing => blessing.itemID)
                        .Select(blessing => new LootTableEntry { item = blessing, weight = blessing.altarWeight }),
                ],
            },
        };
}
