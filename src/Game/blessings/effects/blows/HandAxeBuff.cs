using Audio.SFX;

public sealed class HandAxeBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHandAxeEffect(player, instance, attackData);
}

/// <summary>An axe follows a normal hit, as often as it can.</summary>
public sealed class ActiveHandAxeEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    protected override void Begin()
    {
        AddDamage(attackData);
        OnNormalHit(Throw);
    }

    protected override void RecalculateStats() { }

    // The throw is heard with each hit, also while the axe is still on its way back.
    void Throw(IDamageable? target, DamageInfo hit)
    {
        Hero.AttackSystem.RequestEventAttack(attackData);
        Sfx.PlayAt(SfxId.Blessing_Handaxe, Hero.Object.Position);
        FlashIcon();
    }
}
