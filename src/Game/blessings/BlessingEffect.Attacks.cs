using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Attacks of the hero that effects start, and what they add to others.</summary>
public abstract partial class BlessingEffect
{
    /// <summary>
    /// The attack grows with the power of the blessing. It stays registered at the end, since another copy may still
    /// use it.
    /// </summary>
    protected void AddDamage(AttackData attack)
    {
        AttackSystem attacks = Hero.AttackSystem;
        attacks.RegisterAttack(AttackType.Event, attack);
        Refresh();
        Listen(() => Instance.OnGradeUpgraded += Refresh, () => Instance.OnGradeUpgraded -= Refresh);
        AtEnd(() => attacks.UnregisterModifiersBySource(attack, this));

        void Refresh()
        {
            attacks.UnregisterModifiersBySource(attack, this);
            attacks.RegisterAttackModifier(attack, PowerFor(attack));
        }
    }

    /// <summary>A hit hurts a moment longer. That is no new hit, so nothing else answers to it.</summary>
    protected void HurtMore(Enemy enemy, in DamageInfo hit, int damage, Template seen)
    {
        Pool.Get(seen, enemy.Object.Position);
        enemy.HealthSystem.TakeDamage(
            new()
            {
                DamageAmount = damage,
                Attacker = Hero.Object,
                Target = enemy,
                HitPoint = hit.HitPoint,
                IncomingDirection = hit.IncomingDirection,
            }
        );
    }

    /// <summary>The hit that is being counted will be critical.</summary>
    protected void MakeCritical(AttackInstance attack)
    {
        attack.AddOneTimeModifier(new(this, BonusType.OnetimeCritical, 0));
        FlashIcon();
    }

    /// <summary>The hero's attack on that place.</summary>
    protected void Strike(AttackData attack, Vector3 place, SfxId sound)
    {
        Hero.AttackSystem.GenerateAttack(attack, Hero, targetingResult: new([place]));
        Sfx.PlayAt(sound, Hero.Object.Position);
        FlashIcon();
    }

    /// <summary>Pieces fly from the enemy, each another way.</summary>
    protected void Scatter(AttackData attack, Enemy enemy, int pieces, AttackModifier? power = null)
    {
        int[] ways = [0, 1, 2, 3, 4, 5, 6, 7];
        Game.Of<IChance>().Shuffle(ways);
        Vector3 from = new(enemy.Object.Position, 0);
        for (int i = 0; i < Math.Min(pieces, ways.Length); i++)
            Hero.AttackSystem.GenerateAttack(attack, enemy, power, new([from + WayOfPiece(ways[i])]));
    }

    /// <summary>How far a thrown piece flies, in one of eight directions.</summary>
    protected static Vector3 WayOfPiece(int eighth)
    {
        const float Reach = 5;
        (float sin, float cos) = MathF.SinCos(eighth * MathF.Tau / 8);
        return Reach * new Vector3(cos, sin, 0);
    }

    /// <summary>Sends out what carries an attack, and changes it once it is ready.</summary>
    protected void Launch(AttackData attack, Vector3 from, Vector3 to, Action<ModuleExecutor> change)
    {
        Hero.AttackSystem.Watch(
            attack,
            () => Hero.AttackSystem.CreateModuleExecutor(attack, Hero, null, to, from, [PowerFor(attack)]),
            change
        );
    }

    /// <summary>
    /// The hero uses the attack as its record says. Whoever asked is shown what sets out to carry it.
    /// </summary>
    protected void Use(
        AttackData attack,
        Action<ModuleExecutor> sent,
        AttackModifier? modifier = null,
        TargetingResult? targets = null
    )
    {
        Hero.AttackSystem.Watch(attack, () => Hero.AttackSystem.GenerateAttack(attack, Hero, modifier, targets), sent);
    }

    /// <summary>Draws a summon larger the stronger it is.</summary>
    protected static void Scale(ModuleExecutor summoned, float strength) =>
        (summoned.spawnedVisualObject ?? summoned.visual).LocalScale *= SummonKarmaPerformance.GetVisualScaleMultiplier(
            strength
        );
}
