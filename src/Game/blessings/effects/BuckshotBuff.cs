/*
 * Subscribes to normal hits when the effect begins, and answers those on an enemy with attacks
 * aimed around the target, as many as the last recalculation of stats allowed.
 */
using System.Numerics;
using Audio.SFX;
using Engine;

public sealed class BuckshotBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveBuckShotEffect(player, instance, attackData);
}

/// <summary>An enemy that is hit bursts into pellets.</summary>
public sealed class ActiveBuckShotEffect(Player player, BlessInstance instance, AttackData attackData) : BlessingEffect(player, instance)
{
    const float Reach = 5, EighthTurn = MathF.Tau / 8;
    const int UsualPellets = 2;

    /// <summary>
    /// Bursts reshuffle this one array in place, so the loop there runs over a copied slice.
    /// </summary>
    readonly int[] _ways = [0, 1, 2, 3, 4, 5, 6, 7];
    int _pellets;

    protected override void Begin() => OnNormalHit(Burst);

    /// <summary>
    /// The cast drops a fraction: 3.7 gives 3 pellets.
    /// </summary>
    protected override void RecalculateStats() => _pellets = (int)(ValueOf(BlessTag.Scale) ?? UsualPellets);

    void Burst(IDamageable? target, DamageInfo hit)
    {
        if (target?.Object.GetInParents<Enemy>() is not { } enemy) return;
        // No two pellets of a burst share a direction, which limits it to 8.
        Game.Of<IChance>().Shuffle(_ways);
        AttackModifier power = PowerFor(attackData);
        Vector3 from = new(target.Object.Position, 0);
        // Taken down first: a pellet that kills may bring other pellets.
        int[] ways = _ways[..Math.Min(_pellets, _ways.Length)];
        foreach (int way in ways)
        {
            (float sin, float cos) = MathF.SinCos(way * EighthTurn);
            // Way 2 is a quarter turn, so its point lies 5 units along y from the target.
            Hero.AttackSystem?.GenerateAttack(attackData, enemy, power, new([from + Reach * new Vector3(cos, sin, 0)]));
        }
        Sfx.PlayAt(SfxId.Blessing_Buckshot_Activate, CellPlace);
        FlashIcon();
    }
}
