using Engine;

/// <summary>The blessings of a hero.</summary>
public partial class PlayerBlesses : Component
{
    public bool HasBless(ItemIDType artifactID) => false;

    /// <summary>What blessings add to a charged skill that is let go.</summary>
    public void ApplyReleaseSkillAttackBonuses(AttackData attackData) { }
}
