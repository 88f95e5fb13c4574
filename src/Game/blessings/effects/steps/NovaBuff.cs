/*
 * Rolls against the blessing's chance at each step and, on a win, generates an attack with the
 * hero as its source, plus a sound and a flash of the icon.
 */
using Audio.SFX;

public sealed class NovaBuff : BlessBuff
{
    public required AttacksByGrade novaAttacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveNovaEffect(player, instance, novaAttacksByGrade);
}

/// <summary>A step may set off an explosion around the hero.</summary>
public sealed class ActiveNovaEffect(Player player, BlessInstance instance, AttacksByGrade novaAttacksByGrade)
    : BlessingEffect(player, instance)
{
    float _chance;

    protected override void Begin() => OnStep(() => Rolls(_chance), Fire);

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void Fire()
    {
        // Grade and power are looked up when the nova fires, so an upgrade counts from the next
        // one.
        AttackData nova = novaAttacksByGrade.For(Instance);
        Hero.AttackSystem.GenerateAttack(nova, Hero, PowerFor(nova));
        Sfx.PlayAt(SfxId.Blessing_Nova, CellPlace);
        FlashIcon();
    }
}
