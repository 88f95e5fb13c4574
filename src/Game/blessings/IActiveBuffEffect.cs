/// <summary>
/// The effect of a blessing on one hero, from the moment it is placed on the board until it leaves the board.
/// </summary>
public interface IActiveBuffEffect
{
    /// <summary>
    /// Undoes everything that the effect has begun. It may be called while the effect is in the middle of something.
    /// </summary>
    void CleanUp();
}

/// <summary>An effect that does something as time passes.</summary>
public interface IUpdatableBuff : IActiveBuffEffect
{
    /// <param name="deltaTime">0 while the game is paused, or the hero is just entering a fight.</param>
    void Update(float deltaTime);
}

/// <summary>An effect that makes a charged skill stronger when it is let go.</summary>
public interface IReleaseSkillBlessingEffect : IActiveBuffEffect
{
    void ApplyReleaseSkillAttackBonus(AttackData attackData);
}
