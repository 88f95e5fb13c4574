/*
 * Sends out a wave when a step wins its roll, and freezes the enemies that it hits, where SendWave
 * and Freeze are linked only by the attack data of the wave, which Freeze looks for in later hits.
 */
using Audio.SFX;

public sealed class BlueNovaBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBlueNovaEffect(player, instance, attacksByGrade);
}

/// <summary>A step may send out a cold wave, which does no damage but freezes all enemies except bosses.</summary>
public sealed class ActiveBlueNovaEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : BlessingEffect(player, instance)
{
    float _chance;

    protected override void Begin()
    {
        OnStep(() => Rolls(_chance), SendWave);
        OnHit(Freeze);
    }

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void SendWave()
    {
        // The bonus of -1 stands for minus 100 percent and takes away the damage of the wave.
        Hero.AttackSystem.GenerateAttack(attacks.For(Instance), Hero, new(this, BonusType.PercentDamage, -1));
        Sfx.PlayAt(SfxId.Blessing_IceNova, CellPlace);
        FlashIcon();
    }

    void Freeze(IDamageable? target, DamageInfo hit)
    {
        // Without the check of the attack data, the hero's other hits would freeze enemies too.
        if (
            !attacks.Has(hit.AttackData)
            || EnemyOf(target) is not { ConditionHandler: var conditions } enemy
            || enemy is EnemyBoss
        )
            return;
        // The freeze is one grade above the Time tag: grade 0 there gives 1 here, and 2 gives 3.
        conditions.AddEffect(StatusType.Freeze, Instance.GetGradeForTag(BlessTag.Time) + 1, Hero, this);
        Sfx.PlayAt(SfxId.Blessing_IceNova_FreezeHit, enemy.Object.Position);
    }
}
