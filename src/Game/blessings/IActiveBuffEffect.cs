/// <summary>
/// A blessing at work for one hero, from the moment in which it is laid on the board until it leaves it.
/// </summary>
public interface IActiveBuffEffect
{
    /// <summary>Takes back all that it has begun. It may come while the effect is still at something.</summary>
    void CleanUp();
}

/// <summary>An effect that does something as time passes.</summary>
public interface IUpdatableBuff : IActiveBuffEffect
{
    /// <param name="deltaTime">0 while play waits.</param>
    void Update(float deltaTime);
}

/// <summary>An effect that makes a charged skill stronger when it is let go.</summary>
public interface IReleaseSkillBlessingEffect : IActiveBuffEffect
{
    void ApplyReleaseSkillAttackBonus(AttackData attackData);
}
