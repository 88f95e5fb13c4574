/// <summary>Can only summon a limited number of enemies in its life, and never turns.</summary>
public sealed class EnemyMonsterTotem : Enemy, ITotem
{
    public int maxSummonUses = 5;
    public required AttackData summonAttack;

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
}
