/// <summary>
/// Dashes into its charged attack, which makes enemies bleed. Its parry and the dash that pierces a whole line are
/// earned by breakthroughs and have files of their own.
/// </summary>
public sealed partial class PlayerWarrior : Player
{
    public const int ActiveSkillBleedGrade = 0;

    /// <summary>How many cells it dashes, and how many times as fast as it walks.</summary>
    public required int dashDistance;
    public required float dashSpeed,
        piercingSpeed;

    /// <summary>
    /// Where the charged dash would end now. The one that pierces sets out for this cell; the other looks at each cell
    /// on the way anew, since somebody may have stepped there.
    /// </summary>
    public Grid? Landing
    {
        get
        {
            if (ThisGrid is not { } landing)
                return null;
            Grid? next = Ahead(landing, Direction);
            for (int step = 0; next is { IsWalkable: true } && (Pierces ? CanPass(next) : step < dashDistance); step++)
            {
                if (!next.HasMainObject() || BreaksByTouch(next))
                    landing = next;
                else if (!Pierces)
                    break;
                next = Ahead(next, Direction);
            }
            return landing;
        }
    }

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        ListenForParries();
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        _parry?.Stop();
        breakthrough3SkillPathPositions.Clear();
    }

    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        if (
            (attackData == chargeAttack || extraChargeAttacks.Contains(attackData))
            && target?.Object.GetInParents<Enemy>() is { IsDie: false } enemy
        )
            enemy.ConditionHandler.AddEffect(StatusType.Bleed, ActiveSkillBleedGrade, this, this);
    }

    public override string GetPassiveDescription(string format) => Fill(format, data.defenceRate * 100);

    public override string GetActiveDescription(string format) => Fill(format, dashDistance, PercentOf(chargeAttack));

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, ParrySeconds),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            5 => Fill(format, Percent(breakthrough5LongerParry), PercentOf(breakthrough5ParryAttack)),
            _ => format,
        };

    protected override void Release(AttackData? attack, Action? onAttackStart, Action? onAttackComplete)
    {
        CompleteChargeBar(1);
        breakthrough3SkillPathPositions.Clear();
        if (attack is not null && attack == chargeAttack && Pierces)
            StartAction(Co_Pierce(attack, onAttackStart, onAttackComplete));
        else if (!PerformDashAction(Direction, dashDistance, dashSpeed, onComplete: Strike))
            Strike();

        // The light of the full charge goes with the dash, and no further.
        void Strike() => base.Release(attack, onAttackStart, onAttackComplete);
    }
}
