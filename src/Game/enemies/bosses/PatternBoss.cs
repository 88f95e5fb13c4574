using Engine;

/// <summary>A boss who replaces his main skill by one of several patterns, chosen at random.</summary>
public abstract class PatternBoss : EnemyBoss
{
    public required AttackData mainSkillData;
    public AttackData[] patternAttacks = [];

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        foreach (AttackData pattern in patternAttacks)
            AttackSystem.RegisterAttack(AttackType.Action, pattern);
        return true;
    }

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        AttackData? attack = attackData;
        if (attack == mainSkillData)
        {
            // Checked first, or a busy boss would start the cooldown without attacking.
            if (patternAttacks.Length == 0 || !IsActionEnable() || !AttackSystem.RequestActionBasedAttack(attack))
                return false;
            attack = Game.Of<IChance>().Pick(patternAttacks);
        }
        return base.PerformAttackAction(attack, onAttackStart, onAttackComplete, onAttackTiming);
    }
}
