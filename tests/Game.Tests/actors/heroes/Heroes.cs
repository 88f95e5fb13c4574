using Engine;

/// <summary>A real hero on a floor of three rows: at the left end of the middle one, looking right.</summary>
static class Heroes
{
    const int Row = 1;

    public static T PutHero<T>(this GameDriver ground, string template, int level = 0) where T : Player
    {
        T hero = ground.Put<T>(template, 0, Row);
        ground.BeginAnew(hero, level);
        return hero;
    }

    /// <summary>With that breakthrough.</summary>
    public static void BeginAnew(this GameDriver ground, Player hero, int level)
    {
        List<CharacterProgressSave> known = ground.Find<SaveLoadDataManager>().Server.characterProgress;
        known.RemoveAll(progress => progress.type == hero.playerType);
        known.Add(new() { type = hero.playerType, breakthroughLevel = level });
        hero.GridClear();
        hero.PlayerInitializeFromRuntime(ground[0, Row], false);
        hero.Direction = Direction.Right;
        // Attacks are not ready in the very step in which they are registered.
        ground.Run(0.05f);
    }

    /// <summary>A skeleton that only takes hits.</summary>
    public static Enemy PutTarget(this GameDriver ground, int x, int y = Row, int health = 10000, int size = 1) =>
        ground.Put<Enemy>("panic", x, y, foe =>
        {
            foe.data = new CharacterData { maxHp = health, attackDamage = 1, stepSeconds = 0.4f, gridSize = new(size, size) };
            foe.aiMachine!.initialState = null; // Enemies have one, and this one only stands there.
        });

    public static GridFeature PutThing(this GameDriver ground, int x, BreakType kind, int durability = 1) =>
        ground.Put(new GridFeature { breakType = kind, maxDurability = durability }, x, Row);

    /// <summary>As a full charge of that level does, up to the end of its attack.</summary>
    public static void Release(this GameDriver ground, Player hero, int level = 1, float seconds = 2)
    {
        hero.StartCasting();
        hero.PerformSkillActionFromCasting(hero.GetChargeAttack(level), chargeSkillLevel: level);
        ground.Run(seconds);
    }
}
