/*
 * Scatters pellets from the struck enemy without any roll, as many as the Scale tag gives.
 */
using Audio.SFX;

public sealed class BuckshotBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBuckShotEffect(player, instance, attackData);
}

/// <summary>With each normal hit, pellets fly from the enemy in all directions.</summary>
public sealed class ActiveBuckShotEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    int _pellets;

    protected override void Begin() => OnNormalHit(Burst);

    protected override void RecalculateStats() => _pellets = CountOf(BlessTag.Scale);

    void Burst(IDamageable? target, DamageInfo hit)
    {
        // The target may be only a part of an enemy, so the Enemy is looked for up through its
        // parents. A null target, or one without an Enemy there, scatters nothing.
        if (target?.Object.GetInParents<Enemy>() is not { } enemy)
            return;
        Scatter(attackData, enemy, _pellets, PowerFor(attackData));
        Sfx.PlayAt(SfxId.Blessing_Buckshot_Activate, CellPlace);
        FlashIcon();
    }
}
