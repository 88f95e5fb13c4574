/*
 * PerformAttackAction only goes ahead if a wall or a living character of another faction is in the
 * cell in front of her. It wraps the caller's callbacks: the wall breaks when the attack starts,
 * and she kills herself when it completes. _isSelfDestructing then tells the death methods to skip
 * the usual fall and finish at once.
 */
using System.Collections;
using Engine;

/// <summary>Attacks only once and explodes with that. A wall in front of her breaks as well.</summary>
public sealed class EnemyMaid : Enemy
{
    bool _isSelfDestructing;

    Grid? Front => ThisGrid is { } own ? GridRepository.Instance.GetGridInDirection(own, Direction) : null;

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        GridEntity? before = Front?.GridEntity;
        var wall = before as Wall;
        if (wall is null && !IsFoe(before))
        {
            // The caller gets its completion call even though no attack has started.
            onAttackComplete?.Invoke();
            return false;
        }
        return base.PerformAttackAction(
            attackData,
            () =>
            {
                onAttackStart?.Invoke();
                wall?.BreakObstacle();
            },
            () =>
            {
                onAttackComplete?.Invoke();
                // Set before ForceKill, because the death that it causes reads this in ShowFall
                // and DieCoroutine.
                _isSelfDestructing = true;
                HealthSystem.ForceKill();
            },
            onAttackTiming
        );
    }

    protected override void Enabled()
    {
        base.Enabled();
        _isSelfDestructing = false;
    }

    protected override void ShowFall(Animator animator)
    {
        if (!_isSelfDestructing)
            base.ShowFall(animator);
    }

    protected override IEnumerator DieCoroutine()
    {
        if (!_isSelfDestructing)
            yield return base.DieCoroutine();
        else
            FinishDeathSequenceFromPoolOrCorpse();
    }

    bool IsFoe(GridEntity? who) =>
        who is Character { IsDie: false, HealthSystem: var other } && other.Faction != HealthSystem.Faction;
}
