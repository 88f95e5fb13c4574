/// <summary>
/// Each hit of her skill makes the storm around her stronger. It bites all who stand in it, and while she charges it
/// bites twice as often and doesn't fade. Her breakthroughs add novas of ice. Storm and novas have files of their own.
/// </summary>
public sealed partial class PlayerIceMage : Player
{
    /// <summary>
    /// How much damage each stack of the storm adds to her skill at the last breakthrough, as a part of her attack.
    /// </summary>
    public float breakthrough5SkillDamageRate = 1;

    readonly HitWaves _skillWaves = new();
    readonly object _skillBonus = new();

    // Known in all grades.
    static ConditionData Frostbite => DataManager.Instance.ConditionDB.Get(StatusType.Frostbite, FrostbiteGrade)!;

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        _skillWaves.Forget();
        _blowWaves.Forget();
        foreach (AttackData attack in new[] { frostStormAttack, frostStormChargeAttack, breakthrough3Attack })
            AttackSystem.RegisterAttack(AttackType.Event, attack);
        float frostbite = BreakthroughLevel >= 1 ? breakthrough1FrostbiteDamage : 0;
        AttributeSystem.Tune(_frostbiteSource, tuning => tuning.FrostbiteTargetDamageBonus += frostbite);
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        EndStorm();
    }

    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        if (target is not HealthSystem struck)
            return;
        if (!attackData.isSkillAttack)
            FireNovas(attackData, damageInfo.HitWaveSerial, struck);
        else if (_skillWaves.TryCount(attackData, damageInfo.HitWaveSerial))
            FeedStorm();
    }

    public override string GetPassiveDescription(string format) =>
        Fill(
            format,
            StormSeconds,
            frostStormTickInterval,
            PercentOf(frostStormAttack),
            maxFrostStormStacks,
            PercentOf(frostStormAttack), // Each further layer adds as much again.
            Percent(data.damageReductionRate),
            Percent(-Frostbite.valuesByGrade[FrostbiteGrade])
        );

    public override string GetActiveDescription(string format) =>
        // {0} is always 100. No text shows it now, but the other blanks keep their numbers.
        Fill(format, 100f, chargeReach.Length, PercentOf(chargeAttack));

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, Percent(breakthrough1FrostbiteDamage)),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, MostStacks, breakthrough3Blows, PercentOf(breakthrough3Attack)),
            5 => Fill(format, Percent(breakthrough5SkillDamageRate), breakthrough5LongerStorm),
            _ => format,
        };

    protected override void LetGo(AttackData attack)
    {
        if (IsSkillAttackData(attack) && Stacks.Count > 0 && BreakthroughLevel >= 5)
            AddForOneUse(
                attack,
                _skillBonus,
                BonusType.PercentDamage,
                ConditionData.ToPercentDamageModifierForAdditiveDamageRate(
                    attack.damageRate,
                    breakthrough5SkillDamageRate * Stacks.Count
                )
            );
        base.LetGo(attack);
    }
}
