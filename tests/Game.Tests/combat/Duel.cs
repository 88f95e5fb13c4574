using System.Numerics;
using Engine;

/// <summary>A hero at (2, 2) who looks up, somebody above, and an attack that reaches the cell of its target.</summary>
public sealed class Duel : IDisposable
{
    public const int FullHealth = 1000,
        HealthAfterHit = 900;

    readonly PlantedContent _folder = new(typeof(AttackCollider).Assembly);

    public Duel(Enemy? enemy = null)
    {
        Ground.Game.Add<IChance>(new FixedChance(0.5));
        Area = Plant("area", "<Object><AttackCollider/></Object>");
        Hero = Ground.PutHero(2, 2);
        Hero.Direction = Direction.Up;
        Attacks.attackCollider = Area;
        Attacks.RegisterAttack(AttackType.Action, Attack);
        Enemy = AddEnemy(2, 3, enemy);
        Attacks.onAttackHit += (_, info) => Hits.Add(info);
    }

    public GameDriver Ground { get; } = GameDriver.Start("ground").LayFloor(5, 5);
    public Template Area { get; }
    public Player Hero { get; }
    public Enemy Enemy { get; }
    public AttackSystem Attacks => Hero.AttackSystem;
    public AttributeSystem Stats => Hero.AttributeSystem;
    public AttackData Attack { get; } =
        new()
        {
            damageRate = 1,
            colliderData = new() { colliderRange = 0.8f },
        };

    /// <summary>All that the hero has dealt.</summary>
    public List<DamageInfo> Hits { get; } = [];

    public AttackInstance Instance => Attacks.GetAttackInstance(Attack);

    public Enemy AddEnemy(int x, int y, Enemy? enemy = null) =>
        Ground.PutEnemy(x, y, Fighters.Body(maxHp: FullHealth), enemy);

    public Template Plant(string name, string xml) =>
        _folder.With($"a/{name}.xml", xml).Read(new TemplateFormat()).Get<Template>(name);

    public void More(StatType stat, float part) =>
        Stats.AddModifier(stat, new(part, ModifierType.Percent, this, StatModifierLayer.Run));

    /// <summary>Hides the enemy under the ground, for longer than any test lasts.</summary>
    public void PutEnemyUnderGround() =>
        Enemy.ConditionHandler.AddEffect(
            new()
            {
                behaviorType = EffectBehaviorType.ActiveAbility,
                statusTypeToApply = StatusType.Burrow,
                duration = 9,
            },
            Enemy,
            this,
            0
        );

    /// <summary>The hero uses the attack at those places; without any, at the enemy.</summary>
    public void Strike(params Vector3[] places) =>
        Attacks.GenerateAttack(
            Attack,
            targetingResult: places.Length > 0 ? new([.. places]) : new([(GridEntity)Enemy])
        );

    public void Dispose()
    {
        _folder.Dispose();
        Ground.Dispose();
    }
}
