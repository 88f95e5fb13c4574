using Engine;

/// <summary>What an enemy knows.</summary>
public partial class AIBlackboard : Component
{
    public Character? nearEenmyCharacter { get; set; }
    public Character? lastSeenEnemyCharacter { get; set; }
    public Grid? lastSeenEnemyGrid { get; set; }

    /// <summary>It doesn't think while it acts.</summary>
    public bool isActionInProgress { get; set; }

    public void ClearLastSeenEnemy() => (lastSeenEnemyCharacter, lastSeenEnemyGrid) = (null, null);
}
