using Audio.SFX;

public sealed class PhantomSwordBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActivePhantomSwordEffect(player, instance, attackData);
}

/// <summary>A sword that nobody holds may follow a normal hit.</summary>
public sealed class ActivePhantomSwordEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    float _chance;

    protected override void Begin()
    {
        AddDamage(attackData);
        OnNormalHit(MaybeStrike);
    }

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    // The sword's call is heard also while its attack still rests.
    void MaybeStrike(IDamageable? target, DamageInfo hit)
    {
        if (!Rolls(_chance))
            return;
        Hero.AttackSystem.RequestEventAttack(attackData);
        Sfx.PlayAt(SfxId.Blessing_GhostSword, Hero.Object.Position);
        FlashIcon();
    }
}
