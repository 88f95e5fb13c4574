/// <summary>An enemy.</summary>
public partial class Enemy : Character
{
    public EnemyType enemyType;

    /// <summary>Its will. Dummies have none.</summary>
    public StateMachine? aiMachine => Object.Get<StateMachine>();

    /// <summary>Karma raises an enemy from the stats that it has here.</summary>
    public virtual void CaptureKarmaScalingBaseStats() { }
}
