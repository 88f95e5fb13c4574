/// <summary>
/// Throws bolts and a fireball. Its breakthroughs bring better ones, a burn that spreads from the dead and meteors;
/// those two have files of their own.
/// </summary>
public sealed partial class PlayerMage : Player
{
    /// <summary>How strong her fires are, among those of their kind.</summary>
    public required int burnGrade;

    public required AttackData breakthrough1ChargeAttack,
        breakthrough3Attack,
        breakthrough3ChargeAttack,
        breakthrough5Attack;

    /// <summary>As <see cref="Player.chargeReach"/>, but of the three fireballs.</summary>
    public required Vector2Int[] breakthrough1Reach;

    // Known in all grades.
    ConditionData Burn => DataManager.Instance.ConditionDB.Get(StatusType.Burn, burnGrade)!;

    /// <summary>Meteors find their targets themselves.</summary>
    protected internal override IEnumerable<Vector2Int> ReachNow =>
        thisController.Skill.Attack == breakthrough5Attack ? []
        : BreakthroughLevel >= 1 ? breakthrough1Reach
        : base.ReachNow;

    protected override IEnumerable<AttackData> ActionAttacks =>
        base.ActionAttacks.Concat([
            breakthrough1ChargeAttack,
            breakthrough3Attack,
            breakthrough3ChargeAttack,
            breakthrough5Attack,
        ]);

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        extraChargeAttacks.Clear();
        int level = BreakthroughLevel;
        if (level >= 1)
            chargeAttack = breakthrough1ChargeAttack;
        if (level >= 3)
        {
            normalAttack = breakthrough3Attack;
            chargeAttack = breakthrough3ChargeAttack;
        }
        if (level >= 5)
            extraChargeAttacks.Add(breakthrough5Attack);
        KarmaManager.Instance.RefreshMergeAfterNormalAttackRebound(this);
    }

    public override string GetPassiveDescription(string format) =>
        Fill(
            format,
            BurnChance(BreakthroughLevel >= 3 ? breakthrough3Attack : normalAttack),
            Burn.tickFrequency,
            Percent(Burn.valuesByGrade[burnGrade]),
            MathF.Round(Burn.duration / Burn.tickFrequency)
        );

    public override string GetActiveDescription(string format) => Fill(format, PercentOf(chargeAttack));

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, 100f),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, BurnChance(breakthrough3Attack)),
            5 => Fill(format, MeteorBreakthroughTargetCount, PercentOf(breakthrough5Attack)),
            _ => format,
        };

    static float BurnChance(AttackData? attack) => attack is { onHitEffects: [var burn, ..] } ? burn.effectRate : 0;
}
