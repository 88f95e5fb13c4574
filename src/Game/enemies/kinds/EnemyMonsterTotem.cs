/// <summary>Can only summon a limited number of enemies in its life, and never turns.</summary>
public sealed class EnemyMonsterTotem : Enemy, ITotem
{
    public int maxSummonUses = 5;
    public required AttackData summonAttack;

    /// <summary>
    /// While so many others fight beside it, it calls nobody: the room would only get fuller, whatever the hero does.
    /// </summary>
    public int mostCompanions = 2;

    int _summonUseCount;

    public override Direction Direction { get; set; }
    public int RemainingSummonUses => maxSummonUses - _summonUseCount;

    public override bool Initialize(Grid? newGrid)
    {
        _summonUseCount = 0;
        if (!base.Initialize(newGrid))
            return false;
        AttackSystem.RegisterAttack(AttackType.Action, summonAttack);
        return true;
    }

    public bool TryConsumeSummonUse()
    {
        if (_summonUseCount >= maxSummonUses)
            return false;
        if (++_summonUseCount == maxSummonUses)
            AttackSystem.UnRegisterAttack(AttackType.Action, summonAttack);
        return true;
    }

    protected override void Update()
    {
        if (AttackSystem.GetAttackInstance(summonAttack) is { } call)
            call.SuppressFromPossibleAttack = HasEnough();
        base.Update();
    }

    bool HasEnough()
    {
        IReadOnlyList<Enemy> all = GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [];
        int companions = 0;
        for (int i = 0; i < all.Count; i++)
            if (all[i] != this && RoomController.IsEnemyValidCombatTarget(all[i]))
                companions++;
        return companions >= mostCompanions;
    }
}
