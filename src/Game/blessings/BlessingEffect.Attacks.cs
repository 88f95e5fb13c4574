using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Helpers for effects that start attacks of the hero, or make them stronger.</summary>
public abstract partial class BlessingEffect
{
    /// <summary>
    /// Registers an attack whose damage follows the blessing's power. It stays registered afterwards, since another
    /// copy of the blessing may still use it.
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

    /// <summary>
    /// Deals extra damage for an earlier hit. It doesn't count as a new hit, so effects that wait for hits ignore it.
    /// </summary>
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

    /// <summary>Makes the hit that is being worked out critical.</summary>
    protected void MakeCritical(AttackInstance attack)
    {
        attack.AddOneTimeModifier(new(this, BonusType.OnetimeCritical, 0));
        FlashIcon();
    }

    /// <summary>Lets the hero's attack strike that place.</summary>
    protected void Strike(AttackData attack, Vector3 place, SfxId sound)
    {
        Hero.AttackSystem.GenerateAttack(attack, Hero, targetingResult: new([place]));
        Sfx.PlayAt(sound, Hero.Object.Position);
        FlashIcon();
    }

    /// <summary>Lets up to eight pieces fly from the enemy, each in a different direction.</summary>
    protected void Scatter(AttackData attack, Enemy enemy, int pieces, AttackModifier? power = null)
    {
        int[] ways = [0, 1, 2, 3, 4, 5, 6, 7];
        Game.Of<IChance>().Shuffle(ways);
        Vector3 from = new(enemy.Object.Position, 0);
        for (int i = 0; i < Math.Min(pieces, ways.Length); i++)
            Hero.AttackSystem.GenerateAttack(attack, enemy, power, new([from + WayOfPiece(ways[i])]));
    }

    /// <summary>The way from start to end of a thrown piece, in one of eight directions.</summary>
    protected static Vector3 WayOfPiece(int eighth)
    {
        const float Reach = 5;
        (float sin, float cos) = MathF.SinCos(eighth * MathF.Tau / 8);
        return Reach * new Vector3(cos, sin, 0);
    }

    /// <summary>
    /// Launches an attack, and lets <paramref name="change"/> adjust its executor once that is ready.
    /// </summary>
    protected void Launch(AttackData attack, Vector3 from, Vector3 to, Action<ModuleExecutor> change)
    {
        Hero.AttackSystem.Watch(
            attack,
            () => Hero.AttackSystem.CreateModuleExecutor(attack, Hero, null, to, from, [PowerFor(attack)]),
            change
        );
    }

    /// <summary>
    /// Lets the hero use the attack as its record says. Each executor that sets out is handed to <paramref
    /// name="sent"/>.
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

    /// <summary>Draws a summon larger, the stronger it is.</summary>
    protected static void Scale(ModuleExecutor summoned, float strength) =>
        (summoned.spawnedVisualObject ?? summoned.visual).LocalScale *= SummonKarmaPerformance.GetVisualScaleMultiplier(
            strength
        );
}
