using Audio.SFX;

public sealed class ToySoldierBuff : BlessBuff
{
    public required AttacksByGrade attacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveToySoldierEffect(player, instance, attacks);
}

/// <summary>While the skill is charged, toy soldiers march out, one for each part of the charge.</summary>
public sealed class ActiveToySoldierEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : CompanionEffect(player, instance)
{
    readonly Summoner _summoner = new(player, instance);
    float _stages;

    protected override void Begin()
    {
        OnChargeSteps(() => _stages, Call);
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats() => _stages = StagesOf(BlessTag.Time);

    void Call() =>
        _summoner.Bring(
            (strength, isDuplicate) =>
            {
                // The duplicate comes only if the skill is still held.
                if (isDuplicate && !Hero.IsHoldingActiveSkill)
                    return;
                _summoner.Use(attacks.For(Instance), strength, Ahead);
                if (isDuplicate)
                    return;
                Sfx.PlayAt(SfxId.Blessing_Beehive_BeeSummon, CellPlace);
                FlashIcon();
            }
        );
}
