using Audio.SFX;

public sealed class PhantomSwordBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActivePhantomSwordEffect(player, instance, attackData);
}

/// <summary>A normal hit may call a sword that strikes by itself.</summary>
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

    // The sound is played even if the sword can't strike yet.
    void MaybeStrike(IDamageable? target, DamageInfo hit)
    {
        if (!Rolls(_chance))
            return;
        Hero.AttackSystem.RequestEventAttack(attackData);
        Sfx.PlayAt(SfxId.Blessing_GhostSword, Hero.Object.Position);
        FlashIcon();
    }
}
