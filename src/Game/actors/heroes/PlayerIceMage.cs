/// <summary>
/// Each hit of her skill makes the storm around her stronger. It bites all who stand in it, and holds its breath while
/// she charges. Her breakthroughs add novas of ice; the storm itself has a file of its own.
/// </summary>
public sealed partial class PlayerIceMage : Player
{
    /// <summary>Times her attack, for each stack of the storm.</summary>
    public float breakthrough5SkillDamageRate = 1;

    readonly HitWaves _skillWaves = new();
    readonly object _skillBonus = new();

    static ConditionData? Frostbite => DataManager.Instance.ConditionDB.Get(StatusType.Frostbite, FrostbiteGrade);

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        foreach (AttackData attack in new[] { frostStormAttack, frostStormChargeAttack, breakthrough3Attack })
            AttackSystem.RegisterAttack(AttackType.Event, attack);
        ChangeFrostbite(BreakthroughLevel >= 1 ? breakthrough1FrostbiteDamage : 0);
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        _skillWaves.Forget();
        _blowWaves.Forget();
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
            frostStormDuration,
            frostStormTickInterval,
            PercentOf(frostStormAttack),
            maxFrostStormStacks,
            PercentOf(frostStormAttack),
            data.damageReductionRate * 100,
            Percent(-(Frostbite?.ValueAt(FrostbiteGrade) ?? 0))
        );

    public override string GetActiveDescription(string format) =>
        Fill(format, 100f, chargeReach.Length, PercentOf(chargeAttack));

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, breakthrough1FrostbiteDamage * 100),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, MostStacks, breakthrough3Blows, PercentOf(breakthrough3Attack)),
            5 => Fill(format, breakthrough5SkillDamageRate * 100, breakthrough5LongerStorm),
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
