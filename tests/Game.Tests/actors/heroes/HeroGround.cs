using Engine;

/// <summary>A real hero alone on plain floor, at the left end of the middle row, looking right.</summary>
public sealed class HeroGround<T> : IDisposable where T : Player
{
    readonly GridRepository _cells;

    public HeroGround(string template, int level = 0, int width = 8)
    {
        Driver = GameDriver.Start(template);
        Save = Driver.Find<SaveLoadDataManager>();
        Hero = Driver.Find<T>();
        _cells = Game.Of<GridRepository>();
        _cells.Initialize(new Grid?[width, 3]);
        for (int x = 0; x < width; x++)
            for (int y = 0; y < 3; y++) new SceneObject("Floor").Add(new Floor()).Initialize(this[x, y]);
        SetLevel(level);
    }

    public GameDriver Driver { get; }
    public SaveLoadDataManager Save { get; }
    public T Hero { get; }

    public Grid this[int x, int y = 1] => _cells.GetGridAt(x, y) ?? throw new ArgumentOutOfRangeException($"({x}, {y})");

    /// <summary>The hero begins anew with that breakthrough.</summary>
    public void SetLevel(int level)
    {
        Save.Server.characterProgress.RemoveAll(hero => hero.type == Hero.playerType);
        Save.Server.characterProgress.Add(new() { type = Hero.playerType, breakthroughLevel = level });
        Hero.GridClear();
        Hero.PlayerInitializeFromRuntime(this[0], false);
        Hero.Direction = Direction.Right;
        // Attacks are not ready in the very step in which they are registered.
        Driver.Run(0.05f);
    }

    /// <summary>A skeleton that only takes hits.</summary>
    public Enemy Foe(int x, int y = 1, int health = 10000, int size = 1)
    {
        Enemy foe = Driver.Content.Get<Template>("skeleton").Copy().Get<Enemy>()!; // Its template has one.
        foe.data = new CharacterData { maxHp = health, attackDamage = 1, moveSpeed = 0.4f, gridSize = new(size, size) };
        if (!foe.Initialize(this[x, y])) throw new InvalidOperationException($"{this[x, y]} is taken.");
        return foe;
    }

    public GridFeature Thing(int x, BreakType kind, int durability = 1)
    {
        var thing = new GridFeature { breakType = kind, maxDurability = durability };
        new SceneObject("Thing").Add(thing);
        thing.Initialize(this[x]);
        return thing;
    }

    /// <summary>As a full charge of that level does, up to the end of its attack.</summary>
    public void Release(int level = 1, float seconds = 2)
    {
        Hero.StartCasting();
        Hero.PerformSkillActionFromCasting(Hero.GetChargeAttack(level), chargeSkillLevel: level);
        Driver.Run(seconds);
    }

    public void Dispose() => Driver.Dispose();
}
