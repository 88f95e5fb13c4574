using Engine;

/// <summary>Characters that can be hurt, on a field of plain floor.</summary>
public static class Fighters
{
    /// <summary>Awake, but without anything in mind.</summary>
    public static Enemy PutEnemy(this GameDriver ground, int x, int y, CharacterData? data = null, Enemy? enemy = null)
    {
        Enemy put = Put(ground, enemy ?? new Enemy { data = data ?? Body() }, Faction.Enemy, x, y);
        put.aiMachine.Initialize(put);
        put.aiMachine.OnEnableAI();
        return put;
    }

    public static Player PutHero(this GameDriver ground, int x, int y, CharacterData? data = null) =>
        Put(ground, new Player { data = data ?? Body() }, Faction.Player, x, y);

    /// <summary>However often it blocks, rises again or strikes a last time.</summary>
    public static void Fell(this GameDriver ground, Enemy enemy) =>
        ground.StepUntil(
            () =>
            {
                enemy.HealthSystem.TakeDamage(Blow(1_000_000));
                return enemy.IsDie || enemy.IsDying;
            },
            maxSeconds: 10
        );

    /// <summary>Also those who came out of somebody that fell, and what a boss brought along.</summary>
    public static void PutAwayEnemies(this GameDriver ground)
    {
        var left = new List<Enemy>();
        foreach (SceneObject root in ground.Game.Tree.Root.Children)
            root.GetAllInChildren(left);
        foreach (Enemy enemy in left)
        {
            enemy.GridClear();
            Pool.Return(enemy.Object);
        }
        var things = new List<Zeolite>();
        foreach (SceneObject root in ground.Game.Tree.Root.Children)
            root.GetAllInChildren(things);
        foreach (Zeolite crystal in things)
            crystal.Despawn();
    }

    public static CharacterData Body(int maxHp = 100, int attack = 100) =>
        new()
        {
            maxHp = maxHp,
            attackDamage = attack,
            criticalDamageRate = 2,
            stepSeconds = 0.2f,
        };

    public static DamageInfo Hit(int amount, Character? by = null) =>
        new() { DamageAmount = amount, Attacker = by?.Object };

    /// <summary>By a normal attack: nothing else hurts some of them.</summary>
    public static DamageInfo Blow(int amount) =>
        Hit(amount) with
        {
            AttackData = new() { damageRate = 1, isNormalAttack = true },
        };

    static T Put<T>(GameDriver ground, T character, Faction side, int x, int y)
        where T : Character =>
        ground.Put(character, x, y, new HealthSystem { faction = side }, new AttackSystem { faction = side });
}

/// <summary>Always draws the same.</summary>
public sealed class FixedChance(double draw) : IChance
{
    public float Part() => (float)draw;

    public double NextDouble() => draw;

    public int Next(int least, int below) => least;
}
