using Engine;

/// <summary>The catalogs of the game: folders of records that were read once and never change.</summary>
public partial class DataManager : Singleton<DataManager>
{
    readonly Dictionary<GridFeatureType, GridFeatureDatabase> _features = [];
    readonly Dictionary<EffectCategory, BaseEffectDatabase> _effects = [];

    public ItemDatabase ItemDB { get; set; } = new([]);
    public EnemyDatabase EnemyDB { get; set; } = new([]);
    public PlayerDatabase PlayerDB { get; set; } = new([], new());
    public ConditionDatabase ConditionDB { get; set; } = new([]);
    public HeroDictionaryDatabase HeroDictionaryDB { get; set; } = new([]);
    public RoomDatabase RoomDB { get; set; } = new();
    public TileThemeDatabase TileThemeDB { get; set; } = new([]);
    public LootTableDatabase LootDB { get; set; } = new([]);

    /// <summary>Null for a kind that no file is about.</summary>
    public GridFeatureDatabase? GetFeatureDB(GridFeatureType type) => _features.GetValueOrDefault(type);

    /// <summary>Null for a category without effects.</summary>
    public BaseEffectDatabase? GetEffectDB(EffectCategory category) => _effects.GetValueOrDefault(category);

    /// <summary>Puts the records in order. Again, it begins anew.</summary>
    public void DataCachingStart()
    {
        if (Game.Find<Content>() is not { } content)
            return;
        _effects.Clear();
        foreach (IGrouping<EffectCategory, Effect> effects in content.All<Effect>().GroupBy(effect => effect.category))
            _effects[effects.Key] = new(effects);
        ItemDB = new(
            [.. content.All<Item>(), .. content.All<Bless>(), .. EquipmentPieces.All(content)],
            content.Find<Template>("common-item")
        );
        // By kind, since the names of their files may change.
        EnemyDB = new([.. content.All<EnemyData>().OrderBy(enemy => enemy.enemyType)]);
        PlayerDB = new(
            content.All<PlayerData>().OrderBy(hero => hero.playerType),
            content.Find<Economy>(Economy.ResourceName)?.heroes ?? new()
        );
        ConditionDB = new(content.All<ConditionDatabase.Entry>());
        HeroDictionaryDB = new(content.All<HeroDictionaryEntry>());
        RoomDB = content.Find<RoomDatabase>("rooms") ?? new();
        TileThemeDB = new(content.All<ThemeBase>());
        LootDB = new([.. content.All<LootTableMapping>(), BlessingPool(content.All<Bless>())]);
        _features.Clear();
        foreach (FeatureDatabaseMapping features in content.All<FeatureDatabaseMapping>())
            _features.TryAdd(features.type, features.database);
    }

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
}
