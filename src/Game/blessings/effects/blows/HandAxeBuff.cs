using Audio.SFX;

public sealed class HandAxeBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHandAxeEffect(player, instance, attackData);
}

/// <summary>Each normal hit throws an axe, unless the last one isn't back yet.</summary>
public sealed class ActiveHandAxeEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    protected override void Begin()
    {
        AddDamage(attackData);
        OnNormalHit(Throw);
    }

    protected override void RecalculateStats() { }

    // The sound is played with each hit, even if no axe is thrown because the last one isn't back yet.
    void Throw(IDamageable? target, DamageInfo hit)
    {
        Hero.AttackSystem.RequestEventAttack(attackData);
        Sfx.PlayAt(SfxId.Blessing_Handaxe, Hero.Object.Position);
        FlashIcon();
    }
}
