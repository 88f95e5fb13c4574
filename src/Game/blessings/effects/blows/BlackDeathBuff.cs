/*
 * Answers an enemy's death with the attack for the blessing's grade, placed on the cell where the
 * enemy fell.
 */
using System.Numerics;

public sealed class BlackDeathBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBlackDeathEffect(player, instance, attacksByGrade);
}

/// <summary>A deadly cloud stays for a while where an enemy has died.</summary>
public sealed class ActiveBlackDeathEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : BlessingEffect(player, instance)
{
    float _seconds;

    protected override void Begin() => OnEnemyDied(Linger);

    protected override void RecalculateStats() => _seconds = ValueOf(BlessTag.Time);

    void Linger(Enemy fallen)
    {
        Vector3 place = CellOf(fallen);
        // Both places are the same cell, so the cloud has no distance to cover. The callback sets
        // its duration to the scaled value of the Time tag.
        Launch(attacks.For(Instance), place, place, cloud =>
            cloud.duration = BlessingTimeHelper.GetScaledDuration(_seconds)
        );
        FlashIcon();
    }
}
