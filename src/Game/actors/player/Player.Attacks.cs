using System.Numerics;

/// <summary>Which of its attacks counts as what.</summary>
public partial class Player
{
    public virtual bool IsNormalAttackData(AttackData? data) => data is { isNormalAttack: true };
    public virtual bool IsSkillAttackData(AttackData? data) => data is { isSkillAttack: true };

    /// <summary>For heroes who hold their attack instead of charging a skill.</summary>
    public virtual bool IsHoldChannelBasicAttack(AttackData? data) => false;

    /// <summary>Asked for hits that could break a wall.</summary>
    public virtual bool ShouldApplyDestroyWall(AttackData data, Vector3 hitPoint) => true;
}
