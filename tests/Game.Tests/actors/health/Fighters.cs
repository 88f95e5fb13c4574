using Engine;

/// <summary>Characters that can be hurt, on a field of plain floor.</summary>
public static class Fighters
{
    public static Enemy PutEnemy(this GameDriver ground, int x, int y, CharacterData? data = null, Enemy? enemy = null) =>
        Put(ground, enemy ?? new Enemy { data = data ?? Body() }, Faction.Enemy, x, y, new StateMachine(), new AIBlackboard());

    public static Player PutHero(this GameDriver ground, int x, int y, CharacterData? data = null) =>
        Put(ground, new Player { data = data ?? Body() }, Faction.Player, x, y);

    public static CharacterData Body(int maxHp = 100, int attack = 100) => new() { maxHp = maxHp, attackDamage = attack, criticalDamageRate = 2, moveSpeed = 0.2f };

    public static DamageInfo Hit(int amount, Character? by = null) => new() { DamageAmount = amount, Attacker = by?.Object };

    static T Put<T>(GameDriver ground, T character, Faction side, int x, int y, params Component[] more) where T : Character =>
        ground.Put(character, x, y, [new AttributeSystem(), new HealthSystem { faction = side }, new AttackSystem { faction = side }, new ConditionHandler(), new CharacterMove(), .. more]);
}

/// <summary>Always draws the same.</summary>
public sealed class FixedChance(double draw) : IChance
{
    public float Part() => (float)draw;
    public double NextDouble() => draw;
    public int Next(int least, int below) => least;
}
