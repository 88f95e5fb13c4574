/*
 * Throws a tomato at each step of the skill's charge. Begin registers Throw with a function that
 * reads the step length anew, so changes from RecalculateStats reach it.
 */
using System.Numerics;
using Engine;

public sealed class TomatoFestivalBuff : BlessBuff
{
    public required AttackData projectileAttackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveTomatoFestivalEffect(player, instance, this);
}

/// <summary>While the hero charges his skill, tomatoes fly in random directions.</summary>
public sealed class ActiveTomatoFestivalEffect(Player player, BlessInstance instance, TomatoFestivalBuff buff)
    : BlessingEffect(player, instance)
{
    float _chargeProgressInterval;

    protected override void Begin() => OnChargeSteps(() => _chargeProgressInterval, Throw);

    protected override void RecalculateStats() => _chargeProgressInterval = StagesOf(BlessTag.Time);

    void Throw()
    {
        // Drawn again for each throw, without looking for enemies. The attack is aimed at the
        // point this far from the hero's cell.
        Vector3 way = WayOfPiece(Game.Of<IChance>().Next(0, 8));
        Hero.AttackSystem.GenerateAttack(
            buff.projectileAttackData,
            Hero,
            targetingResult: new([new Vector3(CellPlace, 0) + way])
        );
        FlashIcon();
    }
}
