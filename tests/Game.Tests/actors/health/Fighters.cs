using Engine;

/// <summary>Characters that can be hurt, on a field of plain floor.</summary>
public static class Fighters
{
    /// <summary>An enemy that is awake, but has nothing in mind.</summary>
    public static Enemy PutEnemy(this GameDriver ground, int x, int y, CharacterData? data = null, Enemy? enemy = null)
    {
        Enemy put = Put(ground, enemy ?? new Enemy { data = data ?? Body() }, Faction.Enemy, x, y);
        put.aiMachine.Initialize(put);
        put.aiMachine.OnEnableAI();
        return put;
    }

    public static Player PutHero(this GameDriver ground, int x, int y, CharacterData? data = null) =>
        Put(ground, new Player { data = data ?? Body() }, Faction.Player, x, y);

    /// <summary>Strikes the enemy until it falls, however often it blocks or rises again.</summary>
    public static void Fell(this GameDriver ground, Enemy enemy) =>
        ground.StepUntil(
            () =>
            {
                enemy.HealthSystem.TakeDamage(Blow(1_000_000));
                return enemy.IsDie || enemy.IsDying;
            },
            maxSeconds: 10
        );

    /// <summary>Puts all enemies away, also those who came out of a fallen one, and the crystals of a boss.</summary>
    public static void PutAwayEnemies(this GameDriver ground)
    {
        foreach (Enemy enemy in ground.FindAll<Enemy>())
        {
            enemy.GridClear();
            Pool.Return(enemy.Object);
        }
        foreach (Zeolite crystal in ground.FindAll<Zeolite>())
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

    /// <summary>A hit by a normal attack, since nothing else hurts some enemies.</summary>
    public static DamageInfo Blow(int amount) =>
        Hit(amount) with
        {
            AttackData = new() { damageRate = 1, isNormalAttack = true },
        };

    static T Put<T>(GameDriver ground, T character, Faction side, int x, int y)
        where T : Character =>
        ground.Put(character, x, y, new HealthSystem { faction = side }, new AttackSystem { faction = side });
}
