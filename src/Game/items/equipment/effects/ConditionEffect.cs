using Engine;

/// <summary>A blow may leave a condition on the enemy, such as a burn.</summary>
sealed class ConditionEffect(WornOptions worn) : WornEffect(worn)
{
    readonly float _chance = worn.Chance;
    readonly ConditionData? _condition = worn
        .All.Select(static option => option.conditionData)
        .FirstOrDefault(static one => one is not null);

    public override void Struck(IDamageable? target)
    {
        if (
            !Happens(_chance)
            || _condition is not { } condition
            || target?.Object.Get<Character>() is not { ConditionHandler: var conditions } struck
            || struck.HealthSystem.Faction != Faction.Enemy
        )
            return;
        // A frozen boss couldn't do anything any more.
        if (condition.statusTypeToApply == StatusType.Freeze && struck is EnemyBoss)
            return;
        conditions.AddEffect(condition, Hero, Piece, 0);
        Flash();
    }
}
